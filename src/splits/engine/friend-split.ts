import { sumOf, withKept } from '@/money/kept-shares';
import { formatCents, toCents } from '@/money/money';
import { amountsSplit } from '@/money/per-person-amounts';
import { type Cover, roundingCover } from '@/money/rounding';
import { spreadSplit } from '@/money/split';
import { type ByItemPreview, byItemPreview, isDeleted, linesAtTable, type ReceiptLine } from '@/receipts';
import { friendOrder, type HeldRounding, type Weights } from './rounding';
import { isLive, type SavedItem, savedItems } from './split-lines';

/** The ways to split a bill with friends, in the order in which they are offered. */
export const FRIEND_METHODS = ['equal', 'shares', 'amounts', 'items'] as const;
export type FriendMethod = (typeof FRIEND_METHODS)[number];

/** How the backend calls them. */
const MODES = { equal: 'equal', shares: 'shares', amounts: 'exact', items: 'itemised' } as const;
type FriendMode = (typeof MODES)[FriendMethod];

export const friendMode = (method: string): FriendMode => MODES[method as FriendMethod] ?? 'equal';
export const friendMethod = (mode: string): FriendMethod =>
  FRIEND_METHODS.find((method) => MODES[method] === mode) ?? 'equal';

const NOBODY: ReadonlyMap<string, number> = new Map();

const CREDIT_PROBLEM = 'A split can’t hold a discount line yet. Take it off and lower an item instead.';

export type FriendSplitInput = {
  method: FriendMethod;
  totalCents: number;
  /** The people, in the order in which they show. */
  table: readonly string[];
  /** What friends pay who have been removed since. */
  kept?: ReadonlyMap<string, number>;
  /** The same in words. */
  keptLine?: string | null;
  /** The user's own key. */
  meKey: string;
  /** Decides who gets the odd cents. */
  seed: string;
  held?: HeldRounding | null;
  /** Shares per person; whoever is missing has one. */
  weights: Weights;
  /** What each person pays, where that is typed. */
  amounts: Weights;
  /** Who is left out of an equal split. */
  outIds: readonly string[];
  lines: readonly ReceiptLine[];
  /** The lines are still being read from a photo. */
  itemsPending?: boolean;
  /** One of the lines is open for changes. */
  editingLine?: unknown;
};

/** What is saved. */
export type FriendSplitPlan = {
  mode: FriendMode;
  shares: { key: string; cents: number; weight?: number }[];
  items: SavedItem[];
};

export type FriendSplitResult = {
  /** What the lines leave of the bill. */
  restCents: number;
  /** By how much the lines come to more than the bill. */
  overCents: number | null;
  /** Everybody with a share, in the table's order; null while there is no split. */
  cents: Map<string, number> | null;
  /** Who pays the odd cents. */
  cover: Cover | null;
  /** Why the split can't be saved yet. */
  problem: string | null;
  save: FriendSplitPlan | null;
};

/** What a method makes of the bill; nothing while there is no amount. */
type Division = { shares: ReadonlyMap<string, number>; cover?: Cover | null } | { problem: string } | null;

/**
 * Divides a bill that the user paid over the people at the table. The same seed and people always give the odd cents
 * to the same people.
 */
export function friendSplit(input: FriendSplitInput): FriendSplitResult {
  const { method, totalCents, table, meKey, kept = NOBODY } = input;
  const everybody = [...table, ...kept.keys()];
  const lines = linesAtTable(input.lines, everybody);
  const preview = method === 'items' ? byItemPreview(totalCents, lines, everybody) : null;
  const result: FriendSplitResult = {
    restCents: Math.max(0, preview?.restCents ?? 0),
    overCents: preview?.overCents ?? null,
    cents: null,
    cover: null,
    problem: null,
    save: null,
  };

  const restCents = totalCents - sumOf(kept);
  if (totalCents > 0 && restCents <= 0) {
    return { ...result, problem: `${input.keptLine}, so the total has to be more` };
  }
  const rest = { ...input, totalCents: restCents };
  const division = preview ? byItem({ ...rest, lines }, preview, kept) : divide(rest);
  if (!division) return result;
  if ('problem' in division) return { ...result, problem: division.problem };

  const shares = table.map((key) => ({ key, cents: division.shares.get(key) ?? 0 }));
  const paying = shares.filter(({ cents }) => cents > 0);
  const cents = new Map(paying.map((share) => [share.key, share.cents]));
  const cover = division.cover ?? null;
  if (sumOf(cents) !== restCents) return { ...result, problem: 'The split doesn’t add up yet.' };
  if (!kept.size && paying.every(({ key }) => key === meKey)) {
    return { ...result, cents, cover, problem: 'Leave at least one friend in' };
  }
  const hasItems = method === 'items' && lines.some(isLive);
  const save: FriendSplitPlan = {
    mode: method === 'items' && !hasItems ? 'equal' : friendMode(method),
    shares:
      method === 'shares'
        ? paying.map((share) => ({ ...share, weight: input.weights[share.key] ?? 1 }))
        : paying,
    items: hasItems ? savedItems(lines, new Map([...cents, ...kept]), result.restCents) : [],
  };
  return { ...result, cents, cover, save };
}

function divide(input: FriendSplitInput): Division {
  const { method, totalCents, table, weights, outIds } = input;
  switch (method) {
    case 'shares': {
      const weightOf = (key: string) => weights[key] ?? 1;
      const people = table.filter((key) => weightOf(key) > 0);
      if (!people.length) return { problem: 'Give at least one person a share' };
      return spread(input, people, Object.fromEntries(people.map((key) => [key, weightOf(key)])));
    }
    case 'amounts': {
      if (!(totalCents > 0)) return null;
      const { leftCents, splits } = amountsSplit(totalCents, table, input.amounts);
      if (leftCents > 0) return { problem: `${formatCents(leftCents)} left to assign` };
      return leftCents < 0 ? { problem: `${formatCents(-leftCents)} over the total` } : { shares: splits };
    }
    default: {
      const people = table.filter((key) => !outIds.includes(key));
      return people.length ? spread(input, people) : { problem: 'Tick at least one person' };
    }
  }
}

function byItem(
  input: FriendSplitInput,
  { overCents, summary }: ByItemPreview,
  kept: ReadonlyMap<string, number>,
): Division {
  const { totalCents, lines, table } = input;
  if (input.itemsPending) return { problem: 'Reading items…' };
  if (!(totalCents > 0)) return null;
  if (overCents !== null) {
    return {
      problem: `The items come to ${formatCents(overCents)} more than the total. Fix an item, or change the amount.`,
    };
  }
  if (lines.some(({ state, price }) => !isDeleted(state) && toCents(price) < 0)) {
    return { problem: CREDIT_PROBLEM };
  }
  if (input.editingLine) return { problem: 'Finish the item you’re changing first.' };
  if (!lines.some(isLive)) return spread(input, table);
  const shares = new Map(summary?.people.map(({ userId, cents }) => [userId, cents]));
  return { shares: withKept(totalCents + sumOf(kept), shares, kept, summary?.sharedCents ? table : []) };
}

/** By weights, equal ones when none are given. */
function spread(
  { totalCents, seed, held }: FriendSplitInput,
  people: readonly string[],
  weights: Weights | null = null,
): Division {
  if (!(totalCents > 0)) return null;
  const order = friendOrder(seed, people, totalCents, held);
  const shares = spreadSplit(
    totalCents,
    people,
    people.map((key) => weights?.[key] ?? 1),
    order,
  );
  const parts = people.map((id) => ({ id, cents: shares.get(id) ?? 0 }));
  return { shares, cover: roundingCover(totalCents, parts, weights) };
}

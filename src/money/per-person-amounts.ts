/** The split by exact amounts: whoever is typed in, dragged or locked stays, the others share what is left. */
import { rebalanceShares, type SpreadRows, shareAmong, sliderLimit } from './amount-table';
import { toCents } from './money';
import type { DealCents } from './rounding';

export type AmountsState = {
  /** The total and the people that the amounts are for. */
  forKey: string;
  cents: Record<string, number>;
  locked: Record<string, boolean>;
};

/** What the amounts are to come to. */
export type AmountsBill = {
  /** The people, in the order in which they are shown. */
  table: readonly string[];
  /** What they pay together. */
  totalCents: number;
  /** Names the whole bill where it has more than that: its total, and its people with those who have left. */
  forKey?: string;
  /** Correcting the total of a saved bill keeps the proportions of its amounts. */
  isStored: boolean;
};

/** The amount that is being typed, before it counts. */
export type TypedAmount = { key: string; text: string };

export type AmountsView = {
  key: string;
  equalStart: number[];
  /** In the order of the table, like the locks. */
  cents: number[];
  locked: boolean[];
  /** Who is being typed in; -1 when nobody. */
  typingIndex: number;
};

export const NO_AMOUNTS: AmountsState = { forKey: '', cents: {}, locked: {} };

export const amountsKeyOf = (totalCents: number, ids: readonly string[]) =>
  `${totalCents}|${[...ids].sort().join(',')}`;

export const amountsState = (
  forKey: string,
  ids: readonly string[],
  cents: readonly number[],
  locked: readonly boolean[],
): AmountsState => ({
  forKey,
  cents: Object.fromEntries(ids.map((id, index) => [id, cents[index] ?? 0])),
  locked: Object.fromEntries(ids.map((id, index) => [id, locked[index] ?? false])),
});

/**
 * Amounts are for one total and one set of people: after a change of either everybody pays the same, which null stands
 * for. When the total of a saved bill alone is corrected, its locked amounts stay and the others are in proportion:
 * whoever had nothing keeps nothing, and what nobody takes is to be assigned.
 */
function amountsNow(
  state: AmountsState,
  forKey: string,
  { table, totalCents, isStored }: AmountsBill,
  ties: DealCents,
): number[] | null {
  const cents = table.map((id) => state.cents[id] ?? 0);
  if (state.forKey === forKey) return cents;
  if (!isStored || peopleIn(state.forKey) !== peopleIn(forKey)) return null;
  const locked = table.map((id) => state.locked[id] === true);
  const free = [...table.keys()].filter((row) => !locked[row] && cents[row]! > 0);
  return shareAmong(cents, free, sliderLimit(cents, -1, locked, totalCents), tiesOf(table, ties));
}

const peopleIn = (forKey: string) => forKey.split('|')[1];

/** Cents of a typed text: "$12.50" is 1250, and what is no number is 0. */
export function typedCents(text: string): number {
  const amount = Number(text.replace(/[^\d.]/g, ''));
  return Number.isFinite(amount) ? toCents(amount) : 0;
}

export function amountsView(
  state: AmountsState,
  bill: AmountsBill,
  typing: TypedAmount | null,
  ties: DealCents,
): AmountsView {
  const { table, totalCents, forKey: key = amountsKeyOf(totalCents, table) } = bill;
  const equalStart = ties(
    Math.max(totalCents, 0),
    table,
    table.map(() => 1),
  );
  const held = amountsNow(state, key, bill, ties);
  const cents = held ?? equalStart;
  const locked = table.map((id) => held !== null && state.locked[id] === true);

  const typingIndex = typing ? table.indexOf(typing.key) : -1;
  if (!typing || typingIndex < 0) return { key, equalStart, cents, locked, typingIndex };
  return {
    key,
    equalStart,
    cents: rebalanceAmounts(table, cents, typingIndex, typedCents(typing.text), locked, totalCents, ties),
    locked: locked.map((lock, index) => lock || index === typingIndex),
    typingIndex,
  };
}

/** Gives one person another amount; those who are not locked share the rest as they did before. */
export const rebalanceAmounts = (
  table: readonly string[],
  cents: readonly number[],
  index: number,
  value: number,
  locked: readonly boolean[],
  totalCents: number,
  ties: DealCents,
): number[] => rebalanceShares(cents, index, value, locked, totalCents, tiesOf(table, ties));

const tiesOf =
  (table: readonly string[], ties: DealCents): SpreadRows =>
  (cents, weights, rows) =>
    ties(
      cents,
      rows.map((row) => table[row]!),
      weights,
    );

type AmountsSplit = { leftCents: number; ready: boolean; splits: Map<string, number> };

/** Whether the amounts come to the total, and what each person pays who pays at all. */
export function amountsSplit(
  totalCents: number,
  ids: readonly string[],
  cents: Readonly<Record<string, number>>,
): AmountsSplit {
  const splits = new Map(ids.map((id) => [id, cents[id] ?? 0] as const).filter(([, own]) => own > 0));
  const leftCents = [...splits.values()].reduce((left, own) => left - own, totalCents);
  return { leftCents, ready: totalCents > 0 && splits.size > 0 && leftCents === 0, splits };
}

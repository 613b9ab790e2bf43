import { andList } from '@/core/expenses/change-rules';
import type { GroupMemberRecord } from '@/core/records';
import { todayStr } from '@/money/dates';
import { inclusiveDays } from '@/money/days-away';
import { byDaysEditDays } from '@/money/days-home';
import { formatMoney, toDollars } from '@/money/money';
import type { NameOf } from '@/money/person-labels';
import { type Cover, roundingCover, roundingLine, roundingOrder } from '@/money/rounding';
import { computeSplitsCents } from '@/money/split-modes';
import { modeOf, splitSummary } from '@/money/split-words';
import { plural } from '@/money/text';
import { byItemPreview, type ReceiptLinesState } from '@/receipts';
import type { SplitPerson } from '@/ui/form';
import type { PersonFace } from '@/ui/people';
import type { StoredExpense } from '../stored-expense';
import { sumOf, withKept } from './kept-shares';
import { editDaysSplit } from './saved-split';
import { daysAhead } from './service-period';
import { shareTable, shareWeights, steppedWeights } from './share-weights';
import type { ExpenseSplits } from './use-expense-splits';

export const NOBODY_HOME = 'Nobody on this bill was home in its period, so there’s nothing to split by days.';
export const SPLIT_NOT_READY = 'The split doesn’t add up yet.';

type Context = {
  /** The expense that is being changed. */
  original: StoredExpense | null;
  /** Its shares. */
  stored: ReadonlyMap<string, number> | null;
  /** Those of people who have left, which stay as they are. */
  kept: Split;
  /** Its amount or split has changed, so that its shares no longer hold. */
  resplit: boolean;
  members: readonly GroupMemberRecord[];
  memberIds: readonly string[];
  /** The same people in the form's order. */
  ordered: readonly string[];
  inOrder: (ids: readonly string[]) => string[];
  totalCents: number;
  currency: string;
  seed: string;
  isTrip: boolean;
  payerId: string;
  meId: string;
  lines: Pick<ReceiptLinesState, 'items' | 'editing'>;
  /** The lines are still being read. */
  itemsPending: boolean;
  faceOf: (userId: string) => PersonFace;
  labelOf: NameOf;
  firstName: NameOf;
};

/** Who pays how much, in cents. */
export type Split = ReadonlyMap<string, number>;
export type Presence = ReadonlyMap<string, number>;
/** Somebody with what they owe. */
export type OwesPerson = SplitPerson & { cents: number };
export type SplitView = ReturnType<typeof splitView>;

/** What the split comes to as things stand: everybody's share, whether it can be saved, and the words for it. */
export function splitView(state: ExpenseSplits, context: Context) {
  const { method, outIds, weights, amounts } = state;
  const { original, memberIds, members, totalCents, seed, payerId, isTrip, meId, firstName, kept } = context;
  const restCents = totalCents - sumOf(kept);
  const money = (cents: number) => formatMoney(toDollars(cents), context.currency);

  const equalIds = memberIds.filter((id) => !outIds.includes(id));
  const everyoneIn = equalIds.length === memberIds.length;
  const mode = modeOf(method, everyoneIn);
  const allWeights = shareWeights(memberIds, weights);
  const shareIds = shareTable(memberIds, weights);
  const totalShares = shareIds.reduce((sum, id) => sum + allWeights[id]!, 0);
  const days = daysView(state, context);
  const items = itemsView(state, context, money);

  const request = { amountCents: restCents, mode, members, payerId };
  const order = (ids: readonly string[]) => ({ roundingOrder: roundingOrder(seed, ids) });

  /** The present method's split; one by days takes the days at home that it is to use. */
  function splitFor(presence: Presence | null): Split | null {
    const split = restCents > 0 ? splitOfTheRest(presence) : null;
    return split && withKept(totalCents, split, kept, items.sharers);
  }
  function splitOfTheRest(presence: Presence | null): Split | null {
    switch (method) {
      case 'equal':
        if (equalIds.length === 0) return null;
        return computeSplitsCents({ ...request, selectedIds: equalIds, ...order(equalIds) });
      case 'shares':
        if (shareIds.length === 0) return null;
        return computeSplitsCents({ ...request, weights: allWeights, ...order(shareIds) });
      case 'amounts':
        return amounts.ready ? amounts.splits : null;
      case 'items':
        if (items.byItemError || !items.preview.summary) return null;
        return new Map(items.preview.summary.people.map(({ userId, cents }) => [userId, cents]));
      case 'days': {
        if (original) {
          const home = days.savedDays(presence);
          return home && editDaysSplit(restCents, home, seed);
        }
        if (!presence) return null;
        const { periodDays } = days;
        const present = memberIds.filter((id) => (presence.get(id) ?? periodDays) > 0);
        return computeSplitsCents({ ...request, presence: new Map(presence), periodDays, ...order(present) });
      }
    }
  }

  const untouched = original !== null && !context.resplit;
  const split = untouched ? context.stored : splitFor(state.daysHome);
  const cover = coverOf();
  const coverNote = cover && roundingLine(cover.cover, meId, firstName, cover.people);

  function coverOf(): { cover: Cover; people: number } | null {
    if (!split || method === 'amounts' || method === 'items') return null;
    const coverWeights =
      method === 'shares'
        ? allWeights
        : method === 'days' && days.known
          ? Object.fromEntries(days.dayIds.map((id) => [id, days.daysOf(id) ?? 0]))
          : null;
    const parts = [...split]
      .map(([id, cents]) => ({ id, cents }))
      .filter(({ id }) => !kept.has(id) && (!coverWeights || (coverWeights[id] ?? 0) > 0));
    const found = roundingCover(restCents, parts, coverWeights);
    return found && { cover: found, people: parts.length };
  }

  function problemOf(): string | null {
    if (untouched) return null;
    if (totalCents > 0 && restCents <= 0) return `${keptLine}, so the total has to be more`;
    switch (method) {
      case 'equal':
        return equalIds.length ? null : 'Tick at least one person';
      case 'shares':
        return shareIds.length ? null : 'Give at least one person a share';
      case 'amounts':
        if (totalCents <= 0 || amounts.ready) return null;
        return amounts.leftCents > 0
          ? `${money(amounts.leftCents)} left to assign`
          : `${money(-amounts.leftCents)} over the total`;
      case 'items':
        if (items.byItemError) return items.byItemError;
        // Whoever has left pays no more than they did, even for a line that is now theirs alone.
        return split && sumOf(split) !== totalCents ? SPLIT_NOT_READY : null;
      case 'days':
        return days.problem;
    }
  }
  const keptLine = keptWords();
  const splitProblem = problemOf();
  const splitReady = splitProblem === null;

  function keptWords(): string | null {
    if (kept.size === 0) return null;
    const names = andList([...kept.keys()].map(firstName));
    return kept.size === 1
      ? `${names} has left and keeps ${money(sumOf(kept))}`
      : `${names} have left and keep ${money(sumOf(kept))}`;
  }

  const peopleCount = {
    equal: equalIds.length,
    shares: shareIds.length,
    amounts: amounts.splits.size,
    items: items.people,
    days: shareIds.length,
  }[method];

  function sheetDetail(): string | null {
    switch (method) {
      case 'equal':
        return `${equalIds.length} of ${isTrip ? plural(memberIds.length, 'person', 'people') : plural(memberIds.length, 'housemate')}`;
      case 'shares': {
        const count = plural(totalShares, 'share');
        const even = restCents > 0 && totalShares > 0 && restCents % totalShares === 0;
        return even ? `${count} · ${money(restCents / totalShares)} each` : count;
      }
      case 'amounts':
        return null;
      case 'items':
        return split && withoutItems(context.ordered.filter((id) => !split.get(id)));
      case 'days':
        return coverNote ?? plural(days.periodDays, 'day');
    }
  }
  function withoutItems(ids: readonly string[]): string | null {
    const [first] = ids;
    if (first === undefined) return null;
    if (ids.length > 1) return `${ids.length} people aren’t in any item`;
    return first === meId ? 'You aren’t in any item' : `${context.labelOf(first)} isn’t in any item`;
  }

  return {
    mode,
    allWeights,
    stepWeight: (userId: string, step: -1 | 1) =>
      state.setWeights((held) => steppedWeights(memberIds, held, userId, step)),
    days,
    items,
    splitFor,
    split,
    cover: cover?.cover ?? null,
    coverNote,
    keptLine,
    splitProblem,
    splitReady,
    /** Saving opens the sheet instead. Days and lines that are still on their way need no look. */
    splitNeedsLook:
      !splitReady &&
      totalCents > 0 &&
      !(method === 'days' && !state.presenceFailed) &&
      !(method === 'items' && context.itemsPending),
    splitValue: splitSummary({ method, people: peopleCount, isTrip, everyoneIn, shares: totalShares }),
    owesPeople: owesPeople(split, context),
    owesEmpty: totalCents > 0 ? splitProblem : 'Type the amount to see who owes what',
    sheetDetail: sheetDetail(),
  };
}

function daysView(
  { periodStart, periodEnd, daysHome, presenceFailed }: ExpenseSplits,
  { original, memberIds, inOrder, totalCents, kept }: Context,
) {
  const periodDays = inclusiveDays(periodStart, periodEnd);
  const recorded =
    original?.split_mode === 'prorated' && original.split_days?.home
      ? original.split_days.period_days === periodDays
      : false;

  /** Days at home of a saved bill: those saved with it, else those that the absences give. */
  function savedDays(presence: Presence | null) {
    if (!original || !(recorded || presence)) return null;
    const { home } = byDaysEditDays(original, periodDays, presence ?? new Map(), memberIds);
    return Object.fromEntries(Object.entries(home).filter(([id]) => !kept.has(id)));
  }
  const nobodyHomeIn = (presence: Presence) => !memberIds.some((id) => (presence.get(id) ?? periodDays) > 0);

  const editHome = savedDays(daysHome);
  const known = original ? editHome !== null : daysHome !== null;
  const daysOf = (id: string): number | null => {
    if (original) return editHome && (editHome[id] ?? 0);
    return daysHome && (daysHome.get(id) ?? periodDays);
  };
  const nobodyHome = editHome
    ? !Object.values(editHome).some((days) => days > 0)
    : !original && daysHome !== null && nobodyHomeIn(daysHome);

  function problem(): string | null {
    if (presenceFailed) return 'Couldn’t load who was away. Check your connection.';
    if (nobodyHome) return NOBODY_HOME;
    return !known && totalCents > 0 ? 'Working out days home…' : null;
  }
  return {
    periodDays,
    periodAhead: daysAhead(periodStart, periodEnd, todayStr()),
    known,
    /** The bill keeps the days that were saved with it, whatever has been noted since. */
    recorded,
    daysOf,
    dayIds: editHome ? inOrder(Object.keys(editHome)) : memberIds,
    savedDays,
    nobodyHomeIn,
    problem: problem(),
  };
}

function itemsView(
  { byItemParticipants }: ExpenseSplits,
  { lines, totalCents, itemsPending, memberIds }: Context,
  money: (cents: number) => string,
) {
  const preview = byItemPreview(totalCents, lines.items, byItemParticipants);
  const { summary, overCents } = preview;

  function error(): string | null {
    if (itemsPending) return 'Reading items…';
    if (overCents !== null) {
      return `The items come to ${money(overCents)} more than the total. Fix an item, or change the amount.`;
    }
    if (lines.editing) return 'Finish the item you’re changing first.';
    const rest = summary?.sharedCents ?? 0;
    return rest > 0 && !byItemParticipants.some((id) => memberIds.includes(id))
      ? 'Choose who shares the rest.'
      : null;
  }
  return {
    preview,
    /** Nobody when the lines leave nothing to share. */
    sharers: summary?.sharedCents ? byItemParticipants : [],
    people: summary ? summary.people.filter(({ cents }) => cents !== 0).length : byItemParticipants.length,
    byItemError: error(),
  };
}

/** Everybody who pays a part, the viewer last. Whoever owns little of a bill with a large refund gets something back. */
function owesPeople(split: Split | null, { ordered, meId, faceOf, labelOf }: Context): OwesPerson[] {
  if (!split) return [];
  const ids = [...new Set([...ordered, ...split.keys()])];
  return [...ids.filter((id) => id !== meId), ...ids.filter((id) => id === meId)].flatMap((id) => {
    const cents = split.get(id) ?? 0;
    return cents !== 0 ? [{ face: faceOf(id), label: labelOf(id), cents }] : [];
  });
}

/*
 * Works out every way of splitting from the same choices, so that the caller can pick one by its
 * method. Each way has a divide that gives shares or null, and a problem that puts into words what
 * stops it. These functions run only when called, but the summaries and the lists of who takes
 * part are worked out straight away. When a split has to be computed, splitView calls divide
 * first, joins the kept shares to its result and hands that to problem and detail.
 */
import { sumOf } from '@/money/kept-shares';
import { roundingOrder } from '@/money/rounding';
import { computeSplitsCents, type SplitRequest } from '@/money/split-modes';
import { type SplitMethod, splitSummary } from '@/money/split-words';
import { plural } from '@/money/text';
import type { daysView } from './days-view';
import type { itemsView } from './items-view';
import { editDaysSplit } from './saved-split';
import { shareTable, shareWeights, type Weights } from './share-weights';
import type { Presence, Split, SplitContext } from './split-context';
import type { ExpenseSplits } from './use-expense-splits';

export const SPLIT_NOT_READY = 'The split doesn’t add up yet.';

/** What one way of splitting comes to with the choices as they are. */
type Way = {
  /** Who pays how much of what is to be split; by days it goes by the given days at home. */
  divide: (presence: Presence | null) => Split | null;
  /** Why it can't be saved. */
  problem: (split: Split | null) => string | null;
  /** In a word or two, for the form's row. */
  summary: string;
  /** For the sheet's foot; `coverNote` says who covers the rounding. */
  detail: (split: Split | null, coverNote: string | null) => string | null;
  /** How the cents that don't divide fall: by these weights, evenly, or there are none. */
  rounding: Weights | 'even' | 'none';
};

type Parts = {
  /** What is to be split. */
  cents: number;
  days: ReturnType<typeof daysView>;
  items: ReturnType<typeof itemsView>;
  money: (cents: number) => string;
};

export function waysToSplit(
  { outIds, weights, amounts }: ExpenseSplits,
  context: SplitContext,
  { cents, days, items, money }: Parts,
): Record<SplitMethod, Way> {
  const { original, memberIds, members, totalCents, seed, payerId, isTrip, meId } = context;
  // The amount is what is left after kept shares, not the whole total. The argument how is spread
  // last, so its fields win over these defaults.
  const computed = (ids: readonly string[], how: Pick<SplitRequest, 'mode'> & Partial<SplitRequest>) =>
    computeSplitsCents({
      amountCents: cents,
      members,
      payerId,
      roundingOrder: roundingOrder(seed, ids),
      ...how,
    });

  const equalIds = memberIds.filter((id) => !outIds.includes(id));
  const everyoneIn = equalIds.length === memberIds.length;

  const allWeights = shareWeights(memberIds, weights);
  const shareIds = shareTable(memberIds, weights);
  // For a, b and c with weights { a: 2, c: 0 }, b counts as 1 and c isn't in shareIds, so this
  // comes to 3.
  const shares = shareIds.reduce((sum, id) => sum + allWeights[id]!, 0);

  const outsideItems = (ids: readonly string[]): string | null => {
    const [first] = ids;
    if (first === undefined) return null;
    if (ids.length > 1) return `${ids.length} people aren’t in any item`;
    return first === meId ? 'You aren’t in any item' : `${context.labelOf(first)} isn’t in any item`;
  };

  return {
    equal: {
      divide: () =>
        equalIds.length
          ? computed(equalIds, { mode: everyoneIn ? 'equal' : 'selected', selectedIds: equalIds })
          : null,
      problem: () => (equalIds.length ? null : 'Tick at least one person'),
      summary: splitSummary({ method: 'equal', people: equalIds.length, isTrip, everyoneIn }),
      detail: () =>
        `${equalIds.length} of ${isTrip ? plural(memberIds.length, 'person', 'people') : plural(memberIds.length, 'housemate')}`,
      rounding: 'even',
    },
    shares: {
      divide: () => (shareIds.length ? computed(shareIds, { mode: 'shares', weights: allWeights }) : null),
      problem: () => (shareIds.length ? null : 'Give at least one person a share'),
      summary: splitSummary({ method: 'shares', people: shareIds.length, shares }),
      detail() {
        const count = plural(shares, 'share');
        // The price of one share appears only when it is a whole number of cents: 3000 over 3
        // shares adds $10.00 each, while 1000 over 3 shows just the count.
        const even = cents > 0 && shares > 0 && cents % shares === 0;
        return even ? `${count} · ${money(cents / shares)} each` : count;
      },
      rounding: allWeights,
    },
    amounts: {
      divide: () => (amounts.ready ? amounts.splits : null),
      problem() {
        // Without a total there is nothing to assign yet, so that isn't reported as a problem.
        if (totalCents <= 0 || amounts.ready) return null;
        // Below zero means that too much is assigned: -250 reads as $2.50 over the total.
        return amounts.leftCents > 0
          ? `${money(amounts.leftCents)} left to assign`
          : `${money(-amounts.leftCents)} over the total`;
      },
      summary: splitSummary({
        method: 'amounts',
        people: totalCents > 0 ? amounts.splits.size : memberIds.length,
      }),
      detail: () => null,
      rounding: 'none',
    },
    items: {
      divide() {
        if (items.byItemError || !items.preview.summary) return null;
        return new Map(items.preview.summary.people.map((person) => [person.userId, person.cents]));
      },
      // The split given here already includes kept shares, which is why it is measured against
      // totalCents and not cents.
      problem(split) {
        if (items.byItemError) return items.byItemError;
        // Whoever has left pays no more than they did, even for a line that is now theirs alone.
        return split && sumOf(split) !== totalCents ? SPLIT_NOT_READY : null;
      },
      summary: splitSummary({ method: 'items', people: items.people }),
      // Picks people with neither cents nor a place in an item. Someone in an item whose part
      // comes to 0 isn't listed.
      detail: (split) =>
        split && outsideItems(context.ordered.filter((id) => !split.get(id) && !items.isIn(id))),
      rounding: 'none',
    },
    days: {
      divide(presence) {
        // A saved expense goes through savedDays and editDaysSplit instead of the current members;
        // without its days there is no split.
        if (original) {
          const home = days.savedDays(presence);
          return home && editDaysSplit(cents, home, seed);
        }
        if (!presence) return null;
        const { periodDays } = days;
        // Presence holds those who were away, so a missing person counts for the whole period. In
        // 30 days, { a: 12, b: 0 } leaves a at 12 and c at 30, while b is left out.
        const present = memberIds.filter((id) => (presence.get(id) ?? periodDays) > 0);
        return computed(present, { mode: 'prorated', presence, periodDays });
      },
      problem: () => days.problem,
      summary: splitSummary({ method: 'days', people: memberIds.length }),
      detail: (_split, coverNote) => coverNote ?? plural(days.periodDays, 'day'),
      rounding: days.known ? Object.fromEntries(days.dayIds.map((id) => [id, days.daysOf(id) ?? 0])) : 'even',
    },
  };
}

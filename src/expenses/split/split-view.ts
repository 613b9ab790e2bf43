/*
 * Turns the user's choices and the expense's context into what the form and the sheet show. Shares
 * of people who have left are taken off the total first, the chosen way divides the rest, and
 * withKept joins the two again. The cover for odd cents, the problem text and the list of who owes
 * what then go by that split. An expense whose amount and split haven't changed skips the division
 * and keeps its stored shares.
 */
import { andList } from '@/core/expenses/change-rules';
import { sumOf, withKept } from '@/money/kept-shares';
import { formatCents } from '@/money/money';
import { type Cover, roundingCover, roundingLine } from '@/money/rounding';
import { modeOf } from '@/money/split-words';
import { daysView } from './days-view';
import { itemsView } from './items-view';
import { shareWeights, steppedWeights } from './share-weights';
import type { OwesPerson, Presence, Split, SplitContext } from './split-context';
import type { ExpenseSplits } from './use-expense-splits';
import { waysToSplit } from './ways';

export type SplitView = ReturnType<typeof splitView>;

/** What the split comes to as things stand: everybody's share, whether it can be saved, and the words for it. */
export function splitView(state: ExpenseSplits, context: SplitContext) {
  const { method, outIds, weights } = state;
  const { original, memberIds, totalCents, meId, firstName, kept } = context;
  const money = (cents: number) => formatCents(cents, context.currency);
  const keptCents = sumOf(kept);
  const restCents = totalCents - keptCents;
  // Someone who left with a share of 0 isn't named, though their entry in kept still goes into
  // withKept.
  const keepers = [...kept.keys()].filter((id) => kept.get(id) !== 0);
  const keptLine = keepers.length ? keptWords(keepers.map(firstName), money(keptCents)) : null;

  const days = daysView(state, context);
  const items = itemsView(state, context, money);
  const way = waysToSplit(state, context, { cents: restCents, days, items, money })[method];

  /** One by days takes the days at home that it is to use. */
  function splitFor(presence: Presence | null): Split | null {
    const split = restCents > 0 ? way.divide(presence) : null;
    return split && withKept(totalCents, split, kept, items.sharers);
  }
  // Also decides problemOf: stored shares count as ready without being checked, so just opening an
  // old expense can't make it unsavable.
  const untouched = original !== null && !context.resplit;
  const split = untouched ? context.stored : splitFor(state.daysHome);

  function coverOf(): { cover: Cover; people: number } | null {
    if (!split || way.rounding === 'none') return null;
    const byWeight = way.rounding === 'even' ? null : way.rounding;
    // People with kept shares and those of zero weight are left out, as neither takes part in
    // dividing restCents.
    const parts = [...split]
      .map(([id, cents]) => ({ id, cents }))
      .filter(({ id }) => !kept.has(id) && (!byWeight || (byWeight[id] ?? 0) > 0));
    const found = roundingCover(restCents, parts, byWeight);
    return found && { cover: found, people: parts.length };
  }
  const cover = coverOf();
  const coverNote = cover && roundingLine(cover.cover, meId, firstName, cover.people);

  function problemOf(): string | null {
    if (untouched) return null;
    // With a total of $20 and $25 kept, restCents is -500 and there is nothing to divide. Kept
    // cents above zero mean that there is a keeper, so keptLine isn't null here.
    if (totalCents > 0 && restCents <= 0) return `${keptLine}, so the total has to be more`;
    return way.problem(split);
  }
  const splitProblem = problemOf();
  const splitReady = splitProblem === null;

  return {
    mode: modeOf(method, !memberIds.some((id) => outIds.includes(id))),
    allWeights: shareWeights(memberIds, weights),
    // The updater form steps from the latest weights, so two quick taps both count. A refused step
    // returns the same object, and React then has no change to show.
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
    splitValue: way.summary,
    owesPeople: owesPeople(split, context),
    owesEmpty: totalCents > 0 ? splitProblem : 'Type the amount to see who owes what',
    sheetDetail: way.detail(split, coverNote),
  };
}

const keptWords = (names: string[], amount: string) =>
  `${andList(names)} ${names.length === 1 ? 'has left and keeps' : 'have left and keep'} ${amount}`;

/** Everybody who pays a part, the viewer last. Whoever owns little of a bill with a large refund gets something back. */
function owesPeople(split: Split | null, { ordered, meId, faceOf, labelOf }: SplitContext): OwesPerson[] {
  if (!split) return [];
  // The form's order comes first, then anybody who has a share but isn't in it; the Set keeps each
  // id once.
  const ids = [...new Set([...ordered, ...split.keys()])];
  return [...ids.filter((id) => id !== meId), ...ids.filter((id) => id === meId)].flatMap((id) => {
    const cents = split.get(id) ?? 0;
    return cents !== 0 ? [{ face: faceOf(id), label: labelOf(id), cents }] : [];
  });
}

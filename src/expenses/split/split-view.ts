import { andList } from '@/core/expenses/change-rules';
import { formatCents } from '@/money/money';
import { type Cover, roundingCover, roundingLine, roundingOrder } from '@/money/rounding';
import { computeSplitsCents } from '@/money/split-modes';
import { modeOf, splitSummary } from '@/money/split-words';
import { plural } from '@/money/text';
import { daysView } from './days-view';
import { itemsView } from './items-view';
import { sumOf, withKept } from './kept-shares';
import { editDaysSplit } from './saved-split';
import { shareTable, shareWeights, steppedWeights } from './share-weights';
import type { OwesPerson, Presence, Split, SplitContext } from './split-context';
import type { ExpenseSplits } from './use-expense-splits';

export const SPLIT_NOT_READY = 'The split doesn’t add up yet.';

export type SplitView = ReturnType<typeof splitView>;

/** What the split comes to as things stand: everybody's share, whether it can be saved, and the words for it. */
export function splitView(state: ExpenseSplits, context: SplitContext) {
  const { method, outIds, weights, amounts } = state;
  const { original, memberIds, members, totalCents, seed, payerId, isTrip, meId, firstName, kept } = context;
  const money = (cents: number) => formatCents(cents, context.currency);
  const keptCents = sumOf(kept);
  const restCents = totalCents - keptCents;
  const keptLine = kept.size ? keptWords([...kept.keys()].map(firstName), money(keptCents)) : null;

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
  const splitProblem = problemOf();
  const splitReady = splitProblem === null;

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

const keptWords = (names: string[], amount: string) =>
  `${andList(names)} ${names.length === 1 ? 'has left and keeps' : 'have left and keep'} ${amount}`;

/** Everybody who pays a part, the viewer last. Whoever owns little of a bill with a large refund gets something back. */
function owesPeople(split: Split | null, { ordered, meId, faceOf, labelOf }: SplitContext): OwesPerson[] {
  if (!split) return [];
  const ids = [...new Set([...ordered, ...split.keys()])];
  return [...ids.filter((id) => id !== meId), ...ids.filter((id) => id === meId)].flatMap((id) => {
    const cents = split.get(id) ?? 0;
    return cents !== 0 ? [{ face: faceOf(id), label: labelOf(id), cents }] : [];
  });
}

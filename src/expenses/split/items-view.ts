import { assigneesOf, byItemPreview } from '@/receipts';
import type { SplitContext } from './split-context';
import type { ExpenseSplits } from './use-expense-splits';

/** What a split by the receipt's lines comes to. */
export function itemsView(
  { byItemParticipants }: ExpenseSplits,
  { lines, totalCents, itemsPending, memberIds }: SplitContext,
  money: (cents: number) => string,
) {
  const preview = byItemPreview(totalCents, lines.items, byItemParticipants);
  const { summary, overCents } = preview;
  const sharesRest = !!summary && summary.sharedCents > 0;

  function error(): string | null {
    if (itemsPending) return 'Reading items…';
    if (overCents !== null) {
      return `The items come to ${money(overCents)} more than the total. Fix an item, or change the amount.`;
    }
    if (lines.editing) return 'Finish the item you’re changing first.';
    return sharesRest && !byItemParticipants.some((id) => memberIds.includes(id))
      ? 'Choose who shares the rest.'
      : null;
  }
  const isShared =
    preview.restCents > 0 || lines.items.some(({ state, price }) => state === 'shared' && price > 0);
  return {
    preview,
    /** Whether a line is somebody's, also where a discount leaves them nothing to pay. */
    isIn: (id: string) =>
      lines.items.some(({ state }) => assigneesOf(state).includes(id)) ||
      (isShared && byItemParticipants.includes(id)),
    /** Nobody when the lines leave nothing to share. */
    sharers: sharesRest ? byItemParticipants : [],
    people: summary ? summary.people.filter(({ cents }) => cents !== 0).length : byItemParticipants.length,
    byItemError: error(),
  };
}

/*
 * Words the way a bill was split, once from a stored expense and once from a worked-out split.
 * Both go through the same small helpers, so equal cases read alike. The stored one counts every
 * split it has, the other only people who pay more than nothing.
 */
import type { ExpenseRecord } from '@/core/records';
import { shortDate } from '@/money/dates';
import { type FriendSplitDetail, REST_LINE } from '@/money/friend-split';
import { plural } from '@/money/text';

/** How an expense was split, as its receipt says it. */
export function splitLabelOf(expense: ExpenseRecord): string {
  const { split_mode, split_weights: weights, expense_splits: splits = [] } = expense;
  const { service_period_start: start, service_period_end: end } = expense;
  switch (split_mode) {
    case 'custom':
      return byItem(expense.expense_items?.length ?? 0, splits.length);
    case 'prorated':
      return start && end ? `By days · ${shortDate(start)} – ${shortDate(end)}` : 'By days';
    case 'shares':
      // Shares without stored weights are amounts that people typed. A sharer whom the weights
      // leave out counts as 0.
      return weights ? shares(splits.map(({ user_id }) => weights[user_id] ?? 0)) : 'Exact amounts';
    case 'equal':
    case 'selected':
      return equally(splits.length);
  }
}

export function splitReceiptLabel({
  mode,
  items,
  shares: people,
}: Pick<FriendSplitDetail, 'mode' | 'items' | 'shares'>): string {
  const sharers = people.filter(({ cents }) => cents > 0);
  switch (mode) {
    case 'itemised': {
      const last = items.at(-1);
      // An unowned rest line at the end is no item: three lines with it count as 2, and the rest
      // alone counts as 0, which reads as an equal split.
      const hasRest = last?.name === REST_LINE && !last.owners.length;
      const count = items.length - (hasRest ? 1 : 0);
      return byItem(count, sharers.length);
    }
    case 'exact':
      return 'Exact amounts';
    case 'shares':
      return shares(sharers.map(({ weight }) => weight ?? 0));
    case 'equal':
      return equally(sharers.length);
  }
}

/** Without a line of its own, all of the bill is shared. */
const byItem = (count: number, people: number) =>
  count ? `By item · ${plural(count, 'item')}` : equally(people);
const equally = (count: number) => `Split equally · ${count}`;
const shares = (weights: number[]) => {
  const sum = weights.reduce((all, weight) => all + weight, 0);
  // Rounding to two places hides floating-point noise: 0.1 + 0.2 shows as 0.3.
  return `Shares · ${Math.round(sum * 100) / 100}`;
};

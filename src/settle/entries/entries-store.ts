import { createSharedValue } from '@/core/data/shared-value';
import type { ExpenseRecord } from '@/core/records';
import { categoryInfo, type GroupType } from '@/money/categories';
import { toCents } from '@/money/money';
import type { SettlePeople } from '../people';

/** Which expenses of a period to show. */
export type EntriesFilter =
  { kind: 'payer'; userId: string } | { kind: 'category'; key: string } | { kind: 'all' };

export type EntriesRequest = {
  filter: EntriesFilter;
  /** The period's, as the screen has them. */
  expenses: readonly ExpenseRecord[];
  who: SettlePeople;
  groupType: GroupType;
};

const request = createSharedValue<EntriesRequest | null>(null);

/** Says what the route "/person-entries" shows; open it next. */
export const showEntries: (asked: EntriesRequest) => void = request.set;

/** What was asked for last by this user: whoever signs in after them sees nothing of it. */
export function useEntries(me: string | null | undefined): EntriesRequest | null {
  const asked = request.useValue();
  return asked && asked.who.me === me ? asked : null;
}

export function entriesIn(
  expenses: readonly ExpenseRecord[],
  filter: EntriesFilter,
  groupType: GroupType,
): ExpenseRecord[] {
  return expenses.filter(({ paid_by, category }) => {
    if (filter.kind === 'payer') return paid_by === filter.userId;
    return filter.kind === 'all' || categoryInfo(category, groupType).key === filter.key;
  });
}

export const entriesCents = (expenses: readonly Pick<ExpenseRecord, 'amount'>[]) =>
  expenses.reduce((total, { amount }) => total + toCents(amount), 0);

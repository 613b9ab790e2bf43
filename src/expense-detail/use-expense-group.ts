import { type LoadedGroup, useGroup, useStrangers } from '@/core/groups/use-group';
import type { ExpenseRecord } from '@/core/records';

/** The group of an expense, with everybody whom the expense names. */
export function useExpenseGroup(expense: ExpenseRecord | null): LoadedGroup {
  const group = useGroup(expense?.house_id);
  const sharers = (expense?.expense_splits ?? []).map(({ user_id }) => user_id);
  useStrangers([expense?.paid_by, ...sharers], group);
  return group;
}

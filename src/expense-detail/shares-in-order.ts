import type { ExpenseRecord, GroupMemberRecord } from '@/core/records';

/** Shares come from the backend in no order that people know: here they stand as those people joined, one's own first. */
export function sharesInOrder<Expense extends Pick<ExpenseRecord, 'expense_splits'>>(
  expense: Expense,
  members: readonly GroupMemberRecord[],
  me: string | null = null,
): Expense {
  const places = new Map(members.map(({ user_id }, place) => [user_id, place]));
  const placeOf = (userId: string) => (userId === me ? -1 : (places.get(userId) ?? members.length));
  const shares = [...(expense.expense_splits ?? [])];
  return {
    ...expense,
    expense_splits: shares.sort((one, other) => placeOf(one.user_id) - placeOf(other.user_id)),
  };
}

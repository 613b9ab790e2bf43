/*
 * Hides and restores expenses, a whole list in one backend call, and signals the other screens
 * only after that call has succeeded.
 */
import { ask } from '@/core/backend/ask';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import type { ExpenseRecord } from '@/core/records';

/** Hides expenses from everybody; `restoreExpenses` brings them back. */
export async function deleteExpenses(expenses: readonly Pick<ExpenseRecord, 'id'>[]): Promise<void> {
  // An empty list is done already: no request and no signal.
  if (!expenses.length) return;
  await twice(() => ask('soft_delete_expenses', { p_ids: expenses.map(({ id }) => id) }));
  dataChanged();
}

export const deleteExpense = (expense: Pick<ExpenseRecord, 'id'>) => deleteExpenses([expense]);

export async function restoreExpenses(ids: readonly string[]): Promise<void> {
  // As with deleting, no ids means no request.
  if (!ids.length) return;
  await twice(() => ask('restore_expenses', { p_ids: ids }));
  dataChanged();
}

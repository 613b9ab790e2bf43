import { supabase } from '@/core/backend/client';
import { narrowRow } from '@/core/backend/rows';
import { EDIT_COLUMNS, type ExpenseEditRecord } from '@/core/expenses/change-requests';
import type { ExpenseItemRecord, ExpenseRecord, ExpenseSplitRecord } from '@/core/records';
import type { ExpenseHistoryRecord } from './history/records';

/** An expense with all that belongs to it. */
export type ExpenseDetail = Omit<ExpenseRecord, 'expense_items'> & {
  expense_splits: ExpenseSplitRecord[];
  expense_items: ExpenseItemRecord[];
  expense_edits: ExpenseEditRecord[];
};

/** Null when it is deleted or not for this user's eyes. */
export async function fetchExpense(id: string): Promise<ExpenseDetail | null> {
  const { data } = await supabase
    .from('expenses')
    .select(`*, expense_splits(*), expense_items(*), expense_edits(${EDIT_COLUMNS})`)
    .eq('id', id)
    .maybeSingle()
    .throwOnError();
  return data && narrowRow<ExpenseDetail>(data);
}

/** All that was changed, the oldest first. */
export async function fetchExpenseHistory(expenseId: string): Promise<ExpenseHistoryRecord[]> {
  const { data } = await supabase
    .from('expense_history')
    .select('*')
    .eq('expense_id', expenseId)
    .order('created_at')
    .throwOnError();
  return data;
}

import type { ExpenseItemRecord, ExpenseRecord, ExpenseSplitRecord } from '@/core/records';

/** An expense as the form changes it: with its shares and all its receipt lines. */
export type StoredExpense = Omit<ExpenseRecord, 'expense_items'> & {
  expense_splits: ExpenseSplitRecord[];
  expense_items: ExpenseItemRecord[];
};

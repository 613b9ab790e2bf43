import { toCents } from './money';
import type { ExpenseRecord, ExpenseSplitRecord } from './records';

/** An expense as far as money moves with it. */
export type PaidExpense = Pick<ExpenseRecord, 'paid_by' | 'amount' | 'deleted_at'> & {
  expense_splits?: readonly Pick<ExpenseSplitRecord, 'user_id' | 'amount'>[];
};

/** Everybody's balance in cents; positive means that the person is owed money. */
export function computeBalances(expenses: readonly PaidExpense[]): Map<string, number> {
  const balances = new Map<string, number>();
  const add = (person: string, cents: number) => balances.set(person, (balances.get(person) ?? 0) + cents);
  for (const expense of expenses) {
    if (expense.deleted_at) continue;
    add(expense.paid_by, toCents(expense.amount));
    for (const split of expense.expense_splits ?? []) add(split.user_id, -toCents(split.amount));
  }
  return balances;
}

type SpendBreakdown = {
  totalCents: number;
  /** Whoever paid or shares something, largest payer first. */
  people: { userId: string; paidCents: number; shareCents: number }[];
};

/** Who paid how much, and how much of it all is whose share. */
export function spendBreakdown(expenses: readonly PaidExpense[]): SpendBreakdown {
  const live = expenses.filter((expense) => !expense.deleted_at);
  const paid = new Map<string, number>();
  const shares = new Map<string, number>();
  let totalCents = 0;
  for (const expense of live) {
    const cents = toCents(expense.amount);
    totalCents += cents;
    paid.set(expense.paid_by, (paid.get(expense.paid_by) ?? 0) + cents);
    for (const split of expense.expense_splits ?? []) {
      shares.set(split.user_id, (shares.get(split.user_id) ?? 0) + toCents(split.amount));
    }
  }
  const people = [...new Set([...paid.keys(), ...shares.keys()])].map((userId) => ({
    userId,
    paidCents: paid.get(userId) ?? 0,
    shareCents: shares.get(userId) ?? 0,
  }));
  return { totalCents, people: people.sort((a, b) => b.paidCents - a.paidCents) };
}

/*
 * Sorts the feed by a chosen key and marks which rows get a line above them. Every order is
 * composed from three ascending comparators: falling turns one round, and inTurn asks the next
 * only when the one before finds a tie.
 */
import type { ExpenseRecord } from './records';
import { textOrder } from './text';

export const SORT_OPTIONS = [
  { key: 'newest', label: 'Newest first', icon: 'time-outline' },
  { key: 'oldest', label: 'Oldest first', icon: 'hourglass-outline' },
  { key: 'highest', label: 'Highest amount', icon: 'arrow-up' },
  { key: 'lowest', label: 'Lowest amount', icon: 'arrow-down' },
  { key: 'loggedNewest', label: 'Logged newest', icon: 'create-outline' },
  { key: 'loggedOldest', label: 'Logged oldest', icon: 'pencil-outline' },
] as const;

export type SortKey = (typeof SORT_OPTIONS)[number]['key'];

export const DEFAULT_SORT: SortKey = 'newest';

type FeedSeparator = 'hairline' | null;
export type FeedRow<Expense = ExpenseRecord> = { expense: Expense; separator: FeedSeparator };

type SortedExpense = Pick<ExpenseRecord, 'expense_date' | 'amount'> & { created_at?: string | null };
type Comparator = (a: SortedExpense, b: SortedExpense) => number;

const byDate: Comparator = (a, b) => textOrder(a.expense_date, b.expense_date);
/** An expense that does not say when it was logged counts as the oldest. */
const byLogged: Comparator = (a, b) => textOrder(a.created_at ?? '', b.created_at ?? '');
const byAmount: Comparator = (a, b) => a.amount - b.amount;

/**
 * These calls run while the module loads. inTurn and falling work here because function
 * declarations are hoisted; the comparators are constants and must stand above.
 */
const COMPARATORS: Readonly<Record<SortKey, Comparator>> = {
  newest: inTurn(falling(byDate), falling(byLogged)),
  oldest: inTurn(byDate, byLogged),
  highest: inTurn(falling(byAmount), falling(byDate), falling(byLogged)),
  lowest: inTurn(byAmount, falling(byDate), falling(byLogged)),
  loggedNewest: inTurn(falling(byLogged), falling(byDate)),
  loggedOldest: inTurn(byLogged, byDate),
};

export function sortOption(key: string): (typeof SORT_OPTIONS)[number] {
  // An unknown key falls back to the first entry, so the order of SORT_OPTIONS matters: 'newest'
  // has to stay first to agree with DEFAULT_SORT.
  return SORT_OPTIONS.find((option) => option.key === key) ?? SORT_OPTIONS[0];
}

function compareExpenses(key: string): Comparator {
  return COMPARATORS[sortOption(key).key];
}

/** The expenses in order, each but the first with a line above it. */
export function feedRows<Expense extends SortedExpense>(
  expenses: readonly Expense[],
  key: string,
): FeedRow<Expense>[] {
  // sort works in place, so it gets a copy and the caller's list keeps its order.
  return [...expenses]
    .sort(compareExpenses(key))
    .map((expense, index) => ({ expense, separator: index === 0 ? null : 'hairline' }));
}

function inTurn(...comparators: Comparator[]): Comparator {
  return (a, b) => {
    for (const comparator of comparators) {
      const order = comparator(a, b);
      if (order !== 0) return order;
    }
    // A full tie leaves the two expenses in the order they came in, as the sort is stable.
    return 0;
  };
}

function falling(comparator: Comparator): Comparator {
  // Swapping the arguments reverses the order and keeps ties at 0: for 5 and 9, byAmount gives -4
  // and its falling form 4, so 9 comes first.
  return (a, b) => comparator(b, a);
}

/*
 * Turns amounts of money into whole percentages that add up to 100. Both lists are sorted first
 * and their negative amounts count as 0 before `largestRemainder` rounds them, so percentages
 * match rows by position. Expenses are first summed by category in cents and then take the same
 * path.
 */
import { toCents } from './money';
import type { ExpenseRecord } from './records';
import { textOrder } from './text';

/** Whole numbers in proportion to the values that add up exactly to the total. */
export function largestRemainder(values: readonly number[], total = 100): number[] {
  const sum = values.reduce((result, value) => result + value, 0);
  // Without a positive sum there are no proportions: the result is all zeros and does not add up
  // to the total.
  if (sum <= 0) return values.map(() => 0);
  const rows = values.map((value, index) => {
    const exact = (value * total) / sum;
    const whole = Math.floor(exact);
    return { value, index, whole, rest: exact - whole };
  });
  const left = total - rows.reduce((result, row) => result + row.whole, 0);
  // For 1 and 7 the exact values are 12.5 and 87.5, so one point is left after rounding down. The
  // remainders tie, the larger value wins, and the result is 12 and 88.
  const order = [...rows].sort((a, b) => b.rest - a.rest || b.value - a.value || a.index - b.index);
  // `order` holds the same objects as `rows`, so this raises them in place while `rows` keeps the
  // input order.
  for (const row of order.slice(0, Math.max(0, left))) row.whole += 1;
  return rows.map((row) => row.whole);
}

/** Who paid how many percent, largest payer first. */
export function chipIns<Row extends { userId: string; paidCents: number }>(
  rows: readonly Row[],
): { userId: string; paidCents: number; percent: string }[] {
  const sorted = [...rows].sort((a, b) => b.paidCents - a.paidCents || textOrder(a.userId, b.userId));
  // A negative payment counts as 0 here, but is returned unchanged as `paidCents`.
  const percents = largestRemainder(sorted.map((row) => Math.max(0, row.paidCents)));
  return sorted.map(({ userId, paidCents }, index) => ({
    userId,
    paidCents,
    percent: `${percents[index]}%`,
  }));
}

type CategorySpend = { category: string; cents: number; count: number };

/** Where the money went, largest category first; `fraction` is for drawing, `percent` for reading. */
export function categoryShares<Row extends CategorySpend>(
  rows: readonly Row[],
): (Row & { percent: number; fraction: number })[] {
  const sorted = [...rows].sort((a, b) => b.cents - a.cents || textOrder(a.category, b.category));
  const positive = sorted.map((row) => Math.max(0, row.cents));
  const sum = positive.reduce((total, cents) => total + cents, 0);
  const percents = largestRemainder(positive);
  // 2000 and 1000 cents read as 67 and 33 percent, while the fractions stay unrounded. Without
  // positive spending the fraction is 0 instead of a division by zero.
  return sorted.map((row, index) => ({
    ...row,
    percent: percents[index] ?? 0,
    fraction: sum > 0 ? (positive[index] ?? 0) / sum : 0,
  }));
}

/** `categoryOf` turns a stored category into the one to show. */
export function spendByCategory(
  expenses: readonly Pick<ExpenseRecord, 'amount' | 'category'>[],
  categoryOf: (stored: string | null) => string,
) {
  const rows = new Map<string, CategorySpend>();
  for (const expense of expenses) {
    const category = categoryOf(expense.category);
    // Rows are keyed by the shown category, so stored ones that map to the same name are merged.
    const row = rows.get(category) ?? { category, cents: 0, count: 0 };
    row.cents += toCents(expense.amount);
    row.count += 1;
    rows.set(category, row);
  }
  return categoryShares([...rows.values()]);
}

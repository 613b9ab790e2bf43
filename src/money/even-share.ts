import { formatCents, toCents } from './money';
import type { ExpenseSplitRecord } from './records';

/** What each person pays of an evenly split expense, as text; null when the shares differ by more than the odd cent. */
export function evenShareOf(
  splits: readonly Pick<ExpenseSplitRecord, 'amount'>[] | null | undefined,
  currency: string,
): string | null {
  const shares = (splits ?? []).map((split) => toCents(split.amount)).filter((cents) => cents > 0);
  const smallest = Math.min(...shares);
  if (shares.length < 2 || Math.max(...shares) - smallest > 1) return null;
  return formatCents(smallest, currency);
}

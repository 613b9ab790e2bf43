/**
 * Whoever has left keeps the share that they left with, also one of nothing, since they can neither see nor settle another
 * one.
 */
import { itemOwnerIds } from '@/money/receipt-shares';
import type { StoredExpense } from '../stored-expense';
import { storedSplit } from './saved-split';

type Cents = ReadonlyMap<string, number>;

const NOBODY_LEFT: Cents = new Map();

export function keptShares(
  original: Pick<StoredExpense, 'expense_splits' | 'expense_items' | 'split_weights'> | null,
  memberIds: readonly string[],
): Cents {
  if (!original) return NOBODY_LEFT;
  const cents = storedSplit(original);
  const owners = original.expense_items.flatMap(itemOwnerIds);
  const everybody = new Set([...cents.keys(), ...Object.keys(original.split_weights ?? {}), ...owners]);
  const gone = [...everybody].filter((id) => !memberIds.includes(id));
  return new Map(gone.map((id) => [id, cents.get(id) ?? 0]));
}

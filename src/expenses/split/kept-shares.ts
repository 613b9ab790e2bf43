/** Whoever has left keeps the share that they left with, since they can neither see nor settle another one. */
import { equalSplit } from '@/money/split';
import type { StoredExpense } from '../stored-expense';
import { storedSplit } from './saved-split';

type Cents = ReadonlyMap<string, number>;

export const NOBODY_LEFT: Cents = new Map();

export const keptShares = (
  original: Pick<StoredExpense, 'expense_splits'> | null,
  memberIds: readonly string[],
): Cents =>
  original ? new Map([...storedSplit(original)].filter(([id]) => !memberIds.includes(id))) : NOBODY_LEFT;

export const sumOf = (cents: Cents): number => [...cents.values()].reduce((sum, part) => sum + part, 0);

/** Puts the kept shares into a split; what that takes or leaves is divided between the others. */
export function withKept(totalCents: number, split: Cents, kept: Cents): Map<string, number> {
  if (kept.size === 0) return new Map(split);
  const others = new Map([...split].filter(([id]) => !kept.has(id)));
  const rest = totalCents - sumOf(kept) - sumOf(others);
  if (rest !== 0) {
    const sharers = [...others].filter(([, cents]) => cents !== 0).map(([id]) => id);
    for (const [id, cents] of equalSplit(rest, sharers)) others.set(id, others.get(id)! + cents);
  }
  return new Map([...others, ...kept]);
}

/** Whoever has left keeps the share that they left with, since they can neither see nor settle another one. */
import type { StoredExpense } from '../stored-expense';
import { storedSplit } from './saved-split';

type Cents = ReadonlyMap<string, number>;

const NOBODY_LEFT: Cents = new Map();

export const keptShares = (
  original: Pick<StoredExpense, 'expense_splits'> | null,
  memberIds: readonly string[],
): Cents =>
  original ? new Map([...storedSplit(original)].filter(([id]) => !memberIds.includes(id))) : NOBODY_LEFT;

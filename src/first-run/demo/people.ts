import type { ExpenseRecord } from '@/core/records';
import { computeBalances } from '@/money/balances';
import { minTransfers } from '@/money/transfers';
import type { FaceKey } from '../story-kit';

/** Something for everybody of the household; money in cents. */
export type Shares = Record<FaceKey, number>;

/** Odd cents go by the order of the ids, so each person keeps theirs. */
export const PEOPLE: readonly { key: FaceKey; id: string; name: string }[] = [
  { key: 'you', id: 'seat-1', name: 'You' },
  { key: 'tavi', id: 'seat-2', name: 'Tavi' },
  { key: 'kelu', id: 'seat-4', name: 'Kelu' },
  { key: 'lunda', id: 'seat-3', name: 'Lunda' },
];

export const idOf = (person: FaceKey) => PEOPLE.find(({ key }) => key === person)!.id;
export const personKey = (id: string): FaceKey => PEOPLE.find((person) => person.id === id)?.key ?? 'you';
export const personName = (key: string): string => PEOPLE.find((person) => person.key === key)?.name ?? '';

export const byPerson = (shares: ReadonlyMap<string, number>) =>
  Object.fromEntries(PEOPLE.map(({ key, id }) => [key, shares.get(id) ?? 0])) as Shares;

type Bought = { id: string; title: string; category: string; by: FaceKey; cents: number; date: string };

/** An expense as the app would have stored it. */
export function storedExpense(
  { id, title, category, by, cents, date }: Bought,
  group: string,
  mode: 'equal' | 'selected',
  shares: Iterable<readonly [userId: string, cents: number]>,
): ExpenseRecord {
  return {
    id,
    house_id: group,
    paid_by: idOf(by),
    created_by: idOf(by),
    description: title,
    amount: cents / 100,
    expense_date: date,
    category,
    split_mode: mode,
    settlement_id: null,
    receipt_path: null,
    created_at: `${date}T12:00:00Z`,
    expense_splits: Array.from(shares, ([user_id, share]) => ({
      user_id,
      amount: share / 100,
    })),
  };
}

/** The fewest payments that settle these expenses, the largest debt first. */
export const paymentsFor = (expenses: ExpenseRecord[]): { from: FaceKey; to: FaceKey; cents: number }[] =>
  minTransfers(computeBalances(expenses)).map(({ from, to, amountCents }) => ({
    from: personKey(from),
    to: personKey(to),
    cents: amountCents,
  }));

/*
 * Follows money from expenses to balances and on to the transfers that settle them. Small tables
 * fix the exact results, and a seeded random run then checks the rules that must hold for whatever
 * group comes up. Expenses are in dollars while balances and transfers are in cents, so the
 * rounding between the two is tested along the way. The last tests cover the order of transfers
 * and the sum that one person still has to pay.
 */
import { computeBalances, type PaidExpense, spendBreakdown } from './balances';
import { toDollars } from './money';
import { seededRandom } from './seeded-random';
import { equalSplit, sharesSplit } from './split';
import { minTransfers, orderedTransfers, outstandingCents } from './transfers';

/**
 * The amount is the sum of the shares, so what the payer is credited equals what the sharers are
 * charged.
 */
const expense = (paidBy: string, shares: Record<string, number>, deleted = false): PaidExpense => ({
  paid_by: paidBy,
  amount: Object.values(shares).reduce((sum, share) => sum + share, 0),
  deleted_at: deleted ? '2024-01-01T00:00:00Z' : null,
  expense_splits: Object.entries(shares).map(([user_id, amount]) => ({ user_id, amount })),
});

const EXPENSES = [expense('a', { a: 10, b: 10.1 }), expense('b', { c: 4.5 }), expense('c', { a: 900 }, true)];

test('balances and spending leave deleted expenses out', () => {
  // For a that is 2010 paid less a share of 1000, for b 450 less 1010. The 900 of the deleted
  // expense shows up nowhere.
  expect([...computeBalances(EXPENSES)]).toEqual([
    ['a', 1010],
    ['b', -560],
    ['c', -450],
  ]);
  expect(spendBreakdown(EXPENSES)).toEqual({
    totalCents: 2460,
    people: [
      { userId: 'a', paidCents: 2010, shareCents: 1000 },
      { userId: 'b', paidCents: 450, shareCents: 1010 },
      { userId: 'c', paidCents: 0, shareCents: 450 },
    ],
  });
});

// Each case lists balances and the plan as 'from to cents'. In 'two are owed' the largest debtor
// pays the largest creditor first: d gives a 600, then c covers the 100 left and pays b 300. Where
// the sums don't match, only the 300 that is owed moves.
test.each<[string, [string, number][], string[]]>([
  [
    'one is owed',
    [
      ['a', 500],
      ['b', -300],
      ['c', -200],
      ['d', 0],
    ],
    ['b a 300', 'c a 200'],
  ],
  [
    'two are owed',
    [
      ['a', 700],
      ['b', 300],
      ['c', -400],
      ['d', -600],
    ],
    ['d a 600', 'c a 100', 'c b 300'],
  ],
  [
    'alike',
    [
      ['a', 300],
      ['b', 300],
      ['c', -300],
      ['d', -300],
    ],
    ['c a 300', 'd b 300'],
  ],
  [
    'not adding up',
    [
      ['a', 500],
      ['b', -300],
    ],
    ['b a 300'],
  ],
  [
    'nobody owes',
    [
      ['a', 500],
      ['b', 0],
    ],
    [],
  ],
  [
    'parts of a cent',
    [
      ['a', 0.5],
      ['b', -0.5],
    ],
    [],
  ],
])('transfers when %s', (_, balances, plan) => {
  expect(minTransfers(balances).map(({ from, to, amountCents }) => `${from} ${to} ${amountCents}`)).toEqual(
    plan,
  );
});

test('a group’s balances add up to zero, and few transfers bring each of them there', () => {
  // A fixed seed draws the same groups on each run, so a failure can be repeated.
  const random = seededRandom(3);
  for (let round = 0; round < 500; round++) {
    const people = Array.from({ length: random.whole(2, 12) }, (_, index) => `p${index}`);
    const expenses = Array.from({ length: random.whole(1, 30) }, () => {
      const cents = random.whole(1, 100_000);
      const sharers = people.filter(() => random.next() < 0.7);
      // The draw may leave nobody in, and an expense needs at least one sharer, so then everybody
      // shares it.
      const ids = sharers.length > 0 ? sharers : people;
      const weights = Object.fromEntries(ids.map((id) => [id, random.whole(0, 5)]));
      const shares = random.next() < 0.5 ? equalSplit(cents, ids) : sharesSplit(cents, ids, weights);
      return {
        paid_by: random.pick(people),
        amount: toDollars(cents),
        expense_splits: [...shares].map(([user_id, share]) => ({ user_id, amount: toDollars(share) })),
      };
    });
    const balances = computeBalances(expenses);
    expect([...balances.values()].reduce((sum, cents) => sum + cents, 0)).toBe(0);

    const transfers = minTransfers(balances);
    // Each transfer can bring at least one person to zero and the last one brings two, so four
    // open balances need three at most.
    const moving = [...balances.values()].filter((cents) => cents !== 0).length;
    expect(transfers.length).toBeLessThanOrEqual(Math.max(0, moving - 1));
    for (const { from, to, amountCents } of transfers) {
      expect(amountCents).toBeGreaterThan(0);
      // Paying raises the payer's balance and lowers the receiver's, since positive means being
      // owed.
      balances.set(from, (balances.get(from) ?? 0) + amountCents);
      balances.set(to, (balances.get(to) ?? 0) - amountCents);
    }
    expect([...balances.values()].every((cents) => cents === 0)).toBe(true);
  }
});

test('payments still to make come first, the others as they were paid', () => {
  const transfer = (
    id: string,
    status: 'pending' | 'paid' | 'iou',
    amount: number,
    paid_at: string | null = null,
  ) => ({
    id,
    status,
    amount,
    paid_at,
  });
  const sorted = orderedTransfers([
    transfer('e', 'paid', 9, '2024-03-02T00:00:00Z'),
    transfer('b', 'pending', 5),
    transfer('d', 'paid', 1, '2024-03-01T00:00:00Z'),
    transfer('f', 'iou', 7),
    transfer('a', 'pending', 5),
    transfer('c', 'pending', 8),
  ]);
  // Pending ones go by size, with the tie of a and b settled by id, not by input order. Then f,
  // which has no payment time, then d and e by theirs.
  expect(sorted.map((row) => row.id).join('')).toBe('cabfde');
});

test('what others pay is no debt', () => {
  const transfer = { id: '', settlement_id: '', from_user: 'me', to_user: 'ben' };
  const transfers = [
    { ...transfer, amount: 5 },
    { ...transfer, amount: 0.1 },
    { ...transfer, from_user: 'ben', to_user: 'me', amount: 70 },
  ];
  // Only rows that 'me' has to pay count: 5 and 0.1 make 510 cents, and the 70 from ben stays out.
  expect(outstandingCents(transfers, 'from_user', 'me')).toBe(510);
});

import { leaveContextOf, owedLine, tripsLine } from './leave-money';

jest.mock('@/core/expenses/offline-queue', () => ({}));
jest.mock('@/core/expenses/settled-expenses', () => ({}));
jest.mock('@/core/groups/balances', () => ({}));
jest.mock('@/core/groups/groups', () => ({}));
jest.mock('@/core/groups/members', () => ({}));

test.each([
  [0, -0.6, '', {}],
  [1, 0, 'You owe $0.01 from a settle-up.', { amount: '$0.01', flag: true, inLedger: true }],
  [
    3000,
    -1000,
    'You owe $30.00 from a settle-up. You owe $10.00 more.',
    { amount: '$40.00', flag: true, inLedger: true, later: 'part' },
  ],
  [
    3000,
    500,
    'You owe $30.00 from a settle-up. You’re owed $5.00.',
    { amount: '$30.00', flag: true, owed: '$5.00', inLedger: true, later: 'part' },
  ],
  [0, 1250, 'You’re owed $12.50.', { amount: '$12.50', flag: false, inLedger: true, later: 'all' }],
  [0, -1250, 'You owe $12.50.', { amount: '$12.50', flag: true, inLedger: true, later: 'all' }],
])('a debt of %d cents and a balance of %d: %s', (debt, balance, line, context) => {
  const money = { debt, balance, toCome: 0, owesIn: [], stays: false };
  expect([owedLine(money, 'AUD'), leaveContextOf(money, 'AUD')]).toEqual([line, context]);
  const several = { ...money, owesIn: ['one', 'other'] };
  expect(owedLine(several, 'AUD')).toBe(line.replace('a settle-up', '2 settle-ups'));
  const due = { ...money, toCome: 4000 };
  expect(leaveContextOf(due, 'AUD')).toEqual({ ...context, toCome: '$40.00', inLedger: true });
  expect(leaveContextOf({ ...due, stays: true }, 'AUD').inLedger).toBe(false);
});

test('trips on which somebody is not square are named, each in its money', () => {
  const trip = (id: string, currency = 'AUD') => ({ id, name: `Trip ${id}`, currency });
  const money = new Map([
    ['A', { cents: -7897 }],
    ['B', { cents: 0 }],
    ['C', { cents: 500 }],
  ]);
  expect(tripsLine([trip('A'), trip('B'), trip('C', 'GBP')], money)).toBe(
    ' You still owe $78.97 on Trip A and you’re still owed £5.00 on Trip C, and leaving won’t settle it.',
  );
  expect(tripsLine([trip('B'), trip('D')], money)).toBe('');
});

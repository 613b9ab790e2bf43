import type { ExpenseRecord } from './records';
import { billsToResplit, daysHomeFor, resplitCents, resplitRefusal } from './resplit-by-days';
import cases from './shared-cases.json';

const TODAY = '2026-06-30';
const APRIL = { service_period_start: '2026-04-01', service_period_end: '2026-04-10' };

const bill = (changes: Partial<ExpenseRecord> = {}): ExpenseRecord => ({
  id: 'power',
  house_id: 'house',
  paid_by: 'a',
  created_by: 'a',
  description: 'Power',
  amount: 10,
  expense_date: '2026-04-10',
  category: null,
  split_mode: 'prorated',
  settlement_id: null,
  created_at: '',
  ...APRIL,
  expense_splits: [
    { user_id: 'a', amount: 5 },
    { user_id: 'b', amount: 5 },
  ],
  ...changes,
});

const away = (user_id: string, away_start: string, away_end: string | null) => ({
  user_id,
  away_start,
  away_end,
});

test.each(cases.resplitByDays)('$cents cents by $home: $why', ({ cents, home, old, shares }) => {
  const given = (days: object) => days as Record<string, number>;
  expect(resplitCents(cents, given(home), given(old))).toEqual(shares);
});

test.each(cases.daysAtHome)('home $home of $periodDays days', ({ start, end, away: ranges, ...expected }) => {
  const absences = ranges.map((range) => away('a', range.start, range.end));
  const { period_days, home } = daysHomeFor(
    { start, end },
    ['a', 'b'],
    [...absences, away('c', start, null)],
  );
  expect([period_days, home]).toEqual([expected.periodDays, { a: expected.home, b: expected.periodDays }]);
});

test.each([
  [
    'ended exactly 100 days ago',
    { service_period_end: '2026-03-22', service_period_start: '2026-03-01' },
    null,
  ],
  ['ended 101 days ago', { service_period_end: '2026-03-21', service_period_start: '2026-03-01' }, 'too-old'],
  ['deleted and settled', { deleted_at: 'then', settlement_id: 'may' }, 'deleted'],
  ['settled', { settlement_id: 'may' }, 'settled'],
  ['without a period', { service_period_end: null }, 'not-by-days'],
] as const)('a bill that is %s', (_what, changes, refusal) => {
  expect(resplitRefusal(bill(changes), TODAY)).toBe(refusal);
});

test('only bills that the change touches and moves are offered', () => {
  const offered = (
    before: ReturnType<typeof away> | null,
    after: ReturnType<typeof away> | null,
    changes = {},
  ) => billsToResplit([bill(changes)], after ? [after] : [], { before, after }, TODAY);

  // Home for the last five days: a third of the person-days.
  expect(offered(null, away('b', '2026-03-20', '2026-04-05'))).toEqual([
    {
      expenseId: 'power',
      description: 'Power',
      old: { a: 500, b: 500 },
      new: { a: 667, b: 333 },
      changed: true,
    },
  ]);
  // Somebody who was away all the time has no share, and gets one when that turns out wrong.
  const wasAway = {
    split_days: { period_days: 10, home: { a: 10, b: 0 } },
    expense_splits: [{ user_id: 'a', amount: 10 }],
  };
  expect(offered(away('b', '2026-04-01', null), null, wasAway)[0]?.new).toEqual({ a: 500, b: 500 });
  // Neither the old nor the new days lie in the period, though they lie around it.
  expect(offered(away('b', '2026-03-01', '2026-03-31'), away('b', '2026-04-11', null))).toEqual([]);
  // Somebody else's days move nobody's share.
  expect(offered(null, away('c', '2026-04-01', null))).toEqual([]);
  // The days stay as they were, and the odd cent is with somebody else than a re-split would choose.
  const oddCent = {
    split_days: { period_days: 10, home: { a: 10, b: 5 } },
    expense_splits: [
      { user_id: 'a', amount: 6.66 },
      { user_id: 'b', amount: 3.34 },
    ],
  };
  const longer = [away('b', '2026-03-20', '2026-04-05'), away('b', '2026-03-10', '2026-04-05')] as const;
  expect(offered(...longer, oddCent)).toEqual([]);
  // Nobody was home.
  expect(
    offered(null, away('a', '2026-04-01', null), { expense_splits: [{ user_id: 'a', amount: 10 }] }),
  ).toEqual([]);
});

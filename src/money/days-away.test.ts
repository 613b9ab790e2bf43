/*
 * Checks how absences are counted within a period, which part of one is fixed by settled time, and
 * where it ends when somebody comes back.
 */
import { awayDaysSoFar, backTodayEnd, daysAwayWithinPeriod, inclusiveDays, settledPart } from './days-away';
import cases from './shared-cases.json';

test.each(cases.daysAtHome)(
  '$start to $end with $away as in the database',
  ({ start, end, away, periodDays, home }) => {
    expect(inclusiveDays(start, end)).toBe(periodDays);
    // The shared cases list days at home, so the days away are taken off the period's length
    // before comparing.
    expect(periodDays - daysAwayWithinPeriod({ start, end }, away)).toBe(home);
  },
);

test.each([
  ['2024-03-01', '2024-03-01', 1],
  ['2024-03-01', '2024-03-31', 31],
  ['2024-03-05', '2024-03-04', 0],
  ['2024-03-05', '2024-01-01', 0],
  ['2024-04-06', '2024-04-08', 3],
])('%s to %s are %d days', (from, to, days) => {
  expect(inclusiveDays(from, to)).toBe(days);
});

test('a long absence swallows the short ones inside it', () => {
  const away = [
    { start: '2024-03-02', end: '2024-03-20' },
    { start: '2024-03-03', end: '2024-03-04' },
    { start: '2024-03-06', end: '2024-03-21' },
  ];
  // The first range gives 19 days, 2 to 20 March. The second ends before the 20th and is skipped,
  // and the third adds only the 21st, which makes 20.
  expect(daysAwayWithinPeriod({ start: '2024-03-01', end: '2024-03-31' }, away)).toBe(20);
});

test.each([
  ['2024-03-01', '2024-03-10', '2024-03-05', 'prefix'],
  ['2024-03-01', '2024-03-04', '2024-03-05', 'all'],
  ['2024-03-01', '2024-03-05', '2024-03-05', 'all'],
  ['2024-03-06', '2024-03-08', '2024-03-05', null],
  ['2024-03-01', null, '2024-03-05', 'prefix'],
  ['2024-03-01', null, null, null],
] as const)('away %s to %s, settled through %s: %p is fixed', (start, end, settled, part) => {
  expect(settledPart({ start, end }, settled)).toBe(part);
});

test('coming back today ends an absence yesterday, but never before it starts', () => {
  expect(backTodayEnd('2024-03-10', '2024-03-15')).toBe('2024-03-14');
  expect(backTodayEnd('2024-03-15', '2024-03-15')).toBe('2024-03-15');
  // 10 to 15 March is a difference of 5 plus 1. A start tomorrow is a difference of -1 plus 1, so
  // 0.
  expect([awayDaysSoFar('2024-03-10', '2024-03-15'), awayDaysSoFar('2024-03-16', '2024-03-15')]).toEqual([
    6, 0,
  ]);
});

/*
 * Pins down the calendar arithmetic and the wording of the date helpers, above all at leap days
 * and year ends.
 */
import { addDays, currentMonth, dateStr, daysInMonth, monthLabel, prettyDate, todayStr } from './dates';

test.each([
  ['2024-02-28', 1, '2024-02-29'],
  ['2024-03-01', -1, '2024-02-29'],
  ['2024-12-31', 1, '2025-01-01'],
  ['2025-01-15', -400, '2023-12-12'],
])('%s and %d days is %s', (day, days, result) => {
  expect(addDays(day, days)).toBe(result);
});

test('counting a day on never skips or repeats one, whatever the clocks do', () => {
  // 2024 has 366 days: a repeated day would make the set smaller, and a skipped one would end the
  // walk past 31 December.
  let day = '2023-12-31';
  const seen = new Set<string>();
  for (let step = 0; step < 366; step++) {
    day = addDays(day, 1);
    seen.add(day);
  }
  expect(seen.size).toBe(366);
  expect(day).toBe('2024-12-31');
});

test('days and months are told from the local clock', () => {
  // Date counts months from 0, so 2 is March. One minute past midnight is still the day before in
  // UTC wherever local time runs ahead of it.
  expect(dateStr(new Date(2025, 2, 5, 0, 1))).toBe('2025-03-05');
  jest.useFakeTimers({ now: new Date(2025, 11, 31, 23, 59) });
  expect([todayStr(), currentMonth()]).toEqual(['2025-12-31', '2025-12']);
  jest.useRealTimers();
});

test('days and months read in words', () => {
  expect(prettyDate('2025-03-05')).toBe('5 Mar 2025');
  expect(monthLabel('2025-03')).toBe('March 2025');
  expect(monthLabel('2025-03-15')).toBe('March 2025');
});

test.each([
  ['2024-02', 29],
  ['2023-02', 28],
  ['2024-02-15', 29],
  ['2025-12', 31],
])('%s has %d days', (month, days) => {
  expect(daysInMonth(month)).toBe(days);
});

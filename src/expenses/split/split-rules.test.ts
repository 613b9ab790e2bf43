/*
 * Checks share stepping and period limits on fixed inputs, with today passed in as a string, so
 * the results don't shift with the clock.
 */
import { addMonths, daysAhead, latestPeriodEnd, periodEndFor } from './service-period';
import { shareTable, steppedWeights } from './share-weights';

const people = ['a', 'b', 'c'];

test('shares step between none and ten, and somebody always pays', () => {
  const step = (weights: Record<string, number>, id: string, by: -1 | 1) =>
    steppedWeights(people, weights, id, by);
  const alone = { a: 1, b: 0, c: 0 };
  // The same object has to come back, not an equal copy: a's only share is the last one, so the
  // step is refused.
  expect(step(alone, 'a', -1)).toBe(alone);
  expect(step({ ...alone, a: 2 }, 'a', -1)).toEqual(alone);
  expect(step({ a: 10 }, 'a', 1)).toEqual({ a: 10 });
  expect(step(alone, 'b', 1)).toEqual({ a: 1, b: 1, c: 0 });
  expect(shareTable(people, { b: 0 })).toEqual(['a', 'c']);
});

test('a service period spans a year at most', () => {
  expect(addMonths('2024-01-31', 1)).toBe('2024-02-29');
  expect(addMonths('2024-02-29', 12)).toBe('2025-02-28');
  expect(addMonths('2023-12-15', 1)).toBe('2024-01-15');
  expect(latestPeriodEnd('2024-03-15', '2024-03-20')).toBe('2025-03-14');
  // A year from the start would end on 2025-05-31, but a year from today is 2025-03-20, and the
  // earlier day wins.
  expect(latestPeriodEnd('2024-06-01', '2024-03-20')).toBe('2025-03-20');
  expect(periodEndFor('2024-05-10', '2024-05-01', '2024-05-20')).toBe('2024-05-10');
  expect(periodEndFor('2024-06-01', '2025-09-01', '2024-03-20')).toBe('2025-03-20');
  expect(daysAhead('2024-03-01', '2024-03-31', '2024-03-20')).toBe(11);
  expect(daysAhead('2024-04-01', '2024-04-10', '2024-03-20')).toBe(10);
  expect(daysAhead('2024-03-01', '2024-03-20', '2024-03-20')).toBe(0);
});

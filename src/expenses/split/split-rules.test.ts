import { amountsTies } from '@/money/rounding';
import {
  amountsKeyOf,
  amountsSplit,
  amountsState,
  amountsView,
  NO_AMOUNTS,
  rebalanceAmounts,
  typedCents,
} from './per-person-amounts';
import { addMonths, daysAhead, latestPeriodEnd, periodEndFor } from './service-period';
import { shareTable, steppedWeights } from './share-weights';

const people = ['a', 'b', 'c'];
const ties = amountsTies('form-1');
const nobody = [false, false, false];
const equal = [333, 333, 334];

test.each([
  ['typed with nobody locked', 0, 500, nobody, [500, 250, 250]],
  [
    'typed beside a locked person: no more than there is room for',
    0,
    900,
    [false, true, false],
    [667, 333, 0],
  ],
  ['typed with nobody free: as it stands, over the total', 0, 900, [false, true, true], [900, 333, 334]],
  ['dragged', 2, 100, nobody, [450, 450, 100]],
])('an amount %s', (_, index, cents, locked, result) => {
  expect(rebalanceAmounts(people, equal, index, cents, locked, 1000, ties)).toEqual(result);
});

test('amounts count for their total and people alone', () => {
  const kept = amountsState(amountsKeyOf(1000, people), people, [500, 250, 250], [true, false, false]);
  const seen = (total: number) => amountsView(kept, people, total, null, ties);
  expect(seen(1200)).toMatchObject({ cents: [400, 400, 400], locked: nobody });
  expect(seen(1000)).toMatchObject({ cents: [500, 250, 250], locked: [true, false, false] });
  const typed = amountsView(NO_AMOUNTS, people, 1000, { key: 'a', text: '5' }, ties);
  expect(typed).toMatchObject({ cents: [500, 250, 250], locked: [true, false, false], typingIndex: 0 });
});

test('a typed text becomes cents', () => {
  expect(['$12.50', '1,234.5', 'abc', '1.2.3', ''].map(typedCents)).toEqual([1250, 123450, 0, 0, 0]);
});

test('amounts are ready when they come to the total', () => {
  expect(amountsSplit(1000, people, { a: 600, b: 400, c: 0 })).toEqual({
    leftCents: 0,
    ready: true,
    splits: new Map([
      ['a', 600],
      ['b', 400],
    ]),
  });
  expect(amountsSplit(1000, people, { a: 700, b: 400 })).toMatchObject({ leftCents: -100, ready: false });
  expect(amountsSplit(0, people, {}).ready).toBe(false);
});

test('shares step between none and ten, and somebody always pays', () => {
  const step = (weights: Record<string, number>, id: string, by: -1 | 1) =>
    steppedWeights(people, weights, id, by);
  const alone = { a: 1, b: 0, c: 0 };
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
  expect(latestPeriodEnd('2024-06-01', '2024-03-20')).toBe('2025-03-20');
  expect(periodEndFor('2024-05-10', '2024-05-01', '2024-05-20')).toBe('2024-05-10');
  expect(periodEndFor('2024-06-01', '2025-09-01', '2024-03-20')).toBe('2025-03-20');
  expect(daysAhead('2024-03-01', '2024-03-31', '2024-03-20')).toBe(11);
  expect(daysAhead('2024-04-01', '2024-04-10', '2024-03-20')).toBe(10);
  expect(daysAhead('2024-03-01', '2024-03-20', '2024-03-20')).toBe(0);
});

/*
 * Checks how each person's amount follows the bill. `amountsView` compares the key of total and
 * people to decide whether a kept state still counts, `rebalanceAmounts` moves the others when one
 * amount changes, and `amountsSplit` tells whether the result comes to the total. The same three
 * people and ties serve all tests.
 */
import {
  type AmountsBill,
  amountsKeyOf,
  amountsSplit,
  amountsState,
  amountsView,
  NO_AMOUNTS,
  rebalanceAmounts,
  typedCents,
} from './per-person-amounts';
import { amountsTies } from './rounding';

const people = ['a', 'b', 'c'];
const ties = amountsTies('form-1');
const nobody = [false, false, false];
const equal = [333, 333, 334];

// Each case starts from 333, 333 and 334. With b locked, a gets at most 1000 - 333 = 667 and c
// nothing; with both others locked nobody can give way, so 900 stands.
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

const bill = (cents: number, more: Partial<AmountsBill> = {}): AmountsBill => ({
  table: people,
  totalCents: cents,
  isStored: false,
  ...more,
});

test('the amounts of a new bill count for its total and its people alone', () => {
  const kept = amountsState(amountsKeyOf(1000, people), people, [500, 250, 250], [true, false, false]);
  const seen = (total: number) => amountsView(kept, bill(total), null, ties);
  // A total of 1200 makes another key, so the kept locks are dropped along with the amounts.
  expect(seen(1200)).toMatchObject({ cents: [400, 400, 400], locked: nobody });
  expect(seen(1000)).toMatchObject({ cents: [500, 250, 250], locked: [true, false, false] });
  expect(amountsView(kept, bill(1000, { table: [...people, 'd'] }), null, ties)).toMatchObject({
    cents: [250, 250, 250, 250],
    locked: [...nobody, false],
  });
  // The typed person is locked in the view alone; the state passed in stays unchanged.
  const typed = amountsView(NO_AMOUNTS, bill(1000), { key: 'a', text: '5' }, ties);
  expect(typed).toMatchObject({ cents: [500, 250, 250], locked: [true, false, false], typingIndex: 0 });
});

test.each([
  ['in proportion, and nobody comes in who had nothing', 5100, {}, [], [3060, 2040, 0]],
  ['as they are for the same total', 5000, {}, [], [3000, 2000, 0]],
  ['equal once somebody is new', 5000, { table: [...people, 'd'] }, [], [1250, 1250, 1250, 1250]],
  ['the others share what a locked one leaves', 6000, {}, [true, false, false], [3000, 3000, 0]],
  ['what all locked ones leave is nobody’s yet', 6000, {}, [true, true, false], [3000, 2000, 0]],
])('the amounts of a stored bill: %s', (_, total, more, locked, cents) => {
  // At 5100, a gets 5100 * 3000 / 5000 = 3060. c had 0, so is not among those who share, even when
  // a and b are locked and 1000 stays unassigned.
  const stored = amountsState(amountsKeyOf(5000, people), people, [3000, 2000, 0], locked);
  expect(amountsView(stored, bill(total, { isStored: true, ...more }), null, ties).cents).toEqual(cents);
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
  // Nothing is left over here either, but a total of 0 is not ready.
  expect(amountsSplit(0, people, {}).ready).toBe(false);
});

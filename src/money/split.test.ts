/*
 * Pins down how whole cents are divided, first with worked examples and then with random input.
 * The examples go from plain allocation through turns with a cursor to weights by id and a given
 * rounding order. The last test runs the same random amounts and weights through several divisions
 * and checks what must hold whatever the numbers.
 */
import { seededRandom } from './seeded-random';
import cases from './shared-cases.json';
import {
  allocate,
  equalSplit,
  handOut,
  proratedSplit,
  sharesSplit,
  splitIds,
  spreadSplit,
  weightedSplit,
} from './split';

const byId = (shares: Map<string, number>) => Object.fromEntries(shares);

test.each(cases.equalSplit)('$cents cents divide among $people as in the database', (shared) => {
  expect(byId(equalSplit(shared.cents, shared.people))).toEqual(shared.shares);
});

// Floors go down for negative amounts too: -1000 by three starts at -334 each, 2 too low, so the
// first two get a cent back. The row with -100 also needs a plain 0, since toEqual tells -0 from
// 0.
test.each([
  [1000, [1, 1, 1], [334, 333, 333]],
  [-1000, [1, 1, 1], [-333, -333, -334]],
  [1000, [2, 1], [667, 333]],
  [100, [0, 0], [0, 0]],
  [-100, [0, 1], [0, -100]],
  [100, [], []],
])('%d cents by the weights %p, odd cents to the first', (amount, weights, parts) => {
  expect(allocate(amount, weights)).toEqual(parts);
});

test('the smallest draw wins an odd cent', () => {
  const draws = [0.9, 0.1, 0.5];
  expect(allocate(1000, [1, 1, 1], () => draws.shift() ?? 1)).toEqual([333, 334, 333]);
});

// 1001 gives 500.5, 250.25 and 250.25. The turns would start at c (1001 % 3 = 2), yet a's larger
// fraction takes the cent.
test('a larger fraction comes before any turn', () => {
  expect(splitIds(1001, ['a', 'b', 'c'], [2, 1, 1])).toEqual([501, 250, 250]);
});

// From cursor 2 the two odd cents go to c and a, so the next turn is b's, at 1. With no odd cent,
// or nobody in the order, the cursor stays as it was.
test('the cursor moves past the last one who got an odd cent', () => {
  const ids = ['a', 'b', 'c'];
  expect(handOut(1001, ids, [1, 1, 1], ids, 2)).toEqual({ parts: [334, 333, 334], cursor: 1 });
  expect(handOut(999, ids, [1, 1, 1], ids, 2).cursor).toBe(2);
  expect(handOut(1001, ids, [1, 1, 1], [], 5).cursor).toBe(5);
});

test('shares count 1 where no weight is given, and all alike when nobody has any', () => {
  expect(byId(sharesSplit(1000, ['a', 'b'], { a: 3 }))).toEqual({ a: 750, b: 250 });
  expect(byId(sharesSplit(1000, ['a', 'b'], { a: 0, b: 0 }))).toEqual({ a: 500, b: 500 });
  expect(byId(weightedSplit(1000, { a: 3, b: 0, c: 1 }, ['x']))).toEqual({ a: 750, c: 250 });
  expect(byId(weightedSplit(1000, { a: 0 }, ['x', 'y']))).toEqual({ x: 500, y: 500 });
});

// Here fractions don't count: by 2, 1, 0 the cent skips weightless c and goes to b, though a's
// fraction is larger. A lone c takes both cents of 1001. An order naming only a stranger falls
// back to the turns, which start at b for 1000.
test.each([
  [1000, [1, 1, 1], ['c', 'a'], [333, 333, 334]],
  [1001, [1, 1, 1], ['c', 'a'], [334, 333, 334]],
  [1001, [1, 1, 1], ['c'], [333, 333, 335]],
  [1000, [2, 1, 0], ['c', 'b', 'a'], [666, 334, 0]],
  [-1001, [1, 1, 1], ['c', 'a', 'b'], [-334, -333, -334]],
  [1000, [1, 1, 1], ['x'], [333, 334, 333]],
  [0, [1, 1, 1], ['a'], [0, 0, 0]],
])('%d cents by %p, odd cents along %p', (amount, weights, order, parts) => {
  expect([...spreadSplit(amount, ['a', 'b', 'c'], weights, order).values()]).toEqual(parts);
});

test('every division adds up, gives nobody more than a cent too much, and ignores the order of people', () => {
  const random = seededRandom(1);
  const everyone = ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h'];
  for (let round = 0; round < 3000; round++) {
    const ids = everyone.slice(0, random.whole(1, everyone.length));
    const amount = random.pick([random.whole(-5000, 5000), random.whole(0, 9_999_999_999)]);
    const weights = ids.map(() => random.pick([0, 1, 1, random.whole(1, 10), random.whole(1, 99) / 10]));
    // At least one positive weight keeps the total above zero; otherwise the parts would all be 0
    // and could not add up to the amount.
    weights[random.whole(0, ids.length - 1)] = 1;
    const total = weights.reduce((sum, weight) => sum + weight, 0);
    const order = ids.filter(() => random.next() < 0.8).reverse();
    const rotating = splitIds(amount, ids, weights);
    const results: Record<string, number[]> = {
      rotating,
      listed: allocate(amount, weights),
      drawn: allocate(amount, weights, random.next),
      days: [...proratedSplit(amount, new Map(ids.map((id, at) => [id, weights[at] ?? 0]))).values()],
    };
    // Checked for its sum only, because a short order can give one person several odd cents.
    const dealt = [...spreadSplit(amount, ids, weights, order).values()];
    expect(dealt.reduce((sum, part) => sum + part, 0)).toBe(amount);
    for (const [name, parts] of Object.entries(results)) {
      expect([name, parts.reduce((sum, part) => sum + part, 0)]).toEqual([name, amount]);
      const worst = Math.max(
        ...parts.map((part, at) => Math.abs(part - (amount * (weights[at] ?? 0)) / total)),
      );
      // A part is a floor or one cent above it, so it stays within a cent of the exact share; the
      // extra 0.001 leaves room for floating point.
      expect(worst).toBeLessThan(1.001);
    }
    // Turns follow the sorted ids, so listing people backwards must only reverse the parts.
    expect(splitIds(amount, [...ids].reverse(), [...weights].reverse())).toEqual([...rotating].reverse());
  }
});

import { amountsTies, type Cover, roundingCover, roundingLine, roundingOrder } from './rounding';

test('the order of rounding depends on the seed and the people alone', () => {
  expect(roundingOrder('form-1', ['c', 'a', 'b'])).toEqual(['c', 'b', 'a']);
  expect(roundingOrder('form-1', ['a', 'c', 'b', 'a'])).toEqual(['c', 'b', 'a']);
  expect(roundingOrder('form-1', ['a', 'b'])).toEqual(['b', 'a']);
  expect(roundingOrder('form-1', [])).toEqual([]);
  expect(amountsTies('form-1')(1000, ['a', 'b', 'c'], [1, 1, 1])).toEqual([333, 333, 334]);
  expect(amountsTies('form-1')(500, ['b', 'c'], [333, 334])).toEqual([250, 250]);
  expect(amountsTies('form-1')(10, ['a', 'b'], [0, 0])).toEqual([0, 0]);
});

test.each([
  [100, { a: 33, b: 33, c: 34 }, undefined, { c: 1 }],
  [99, { a: 33, b: 33, c: 33 }, undefined, null],
  [100, { a: 33, b: 34, c: 34 }, undefined, null],
  [1000, { a: 666, b: 334 }, { a: 2, b: 1 }, { b: 1 }],
  [1000, { a: 666, b: 334 }, { a: 2, b: 0 }, null],
  [1000, { a: 666, b: 334 }, { a: 2 }, null],
  [100, { a: 100 }, undefined, null],
])('of %i cents as %j with weights %j the cover is %j', (total, parts, weights, cover) => {
  expect(roundingCover(total, listed(parts), weights)).toEqual(cover && listed(cover));
});

test.each([
  [{ me: 1 }, 3, 'You cover the 1¢ rounding'],
  [{ ben: 2 }, 3, 'Ben covers the 2¢ rounding'],
  [{ ben: 1, cai: 1 }, 3, 'Ben and Cai cover 1¢ each'],
  [{ ben: 1, me: 1 }, 3, 'You and Ben cover 1¢ each'],
  [{ ana: 1, ben: 1, cai: 1, me: 1 }, 4, 'Everyone covers 1¢'],
  [{ ana: 1, ben: 1, cai: 1, me: 1 }, 6, '4 people cover 1¢ each'],
  [{ ben: 1, me: 2, cai: 1 }, 3, 'Rounding: you 2¢, others 1¢'],
  [{ ben: 1, me: 2, cai: 1 }, 5, 'Rounding: you 2¢, Ben and Cai 1¢'],
  [{ ana: 2, ben: 1, me: 1 }, 5, 'Rounding: Ana 2¢, you and Ben 1¢'],
  [{ ana: 2, ben: 1, cai: 1, dan: 1 }, 5, 'Rounding: Ana 2¢, 3 others 1¢'],
  [{ ana: 3, ben: 2, cai: 1 }, 3, 'Rounding: 6¢ over 3 people'],
])('a cover of %j among %i people reads "%s"', (cover, people, line) => {
  const nameOf = (id: string) => id[0]!.toUpperCase() + id.slice(1);
  expect(roundingLine(listed(cover), 'me', nameOf, people)).toBe(line);
});

const listed = (cents: object): Cover => Object.entries(cents).map(([id, value]) => ({ id, cents: value }));

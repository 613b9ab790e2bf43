/*
 * Runs the friend split from input to saved plan, with a bill of $10.00 for three people unless a
 * test overrides it. The cases cover who gets odd cents, what stops a split from being saved, how
 * receipt lines turn into shares and saved items, and how saved data reads back. Expected shares
 * are in whole cents and add up to the bill.
 */
import { type LineState, linesAtTable, ownersState, type ReceiptLine } from '@/receipts';
import { type FriendSplitInput, friendMethod, friendMode, friendSplit } from './friend-split';
import { heldRounding } from './rounding';
import { plainLine, savedLines, withoutCredits } from './split-lines';

const split = (fields: Partial<FriendSplitInput> = {}) =>
  friendSplit({
    method: 'equal',
    totalCents: 1000,
    table: ['a', 'b', 'c'],
    meKey: 'a',
    seed: 'seed',
    weights: {},
    amounts: {},
    outIds: [],
    lines: [],
    ...fields,
  });
/**
 * Gives an empty object when there is no split, so a failed split shows up as missing shares.
 */
const shares = (fields: Partial<FriendSplitInput>) => Object.fromEntries(split(fields).cents ?? []);

let uid = 0;
/**
 * The state decides who pays: shared by all, assigned to owners, or deleted. The last argument
 * goes to the plain line, for quantity and unit price.
 */
const line = (name: string, cents: number, state: LineState = 'shared', fields = {}): ReceiptLine => ({
  ...plainLine(name, cents, fields),
  uid: uid++,
  state,
  added: true,
});

test('odd cents go to the same people, whatever the order at the table', () => {
  expect(split()).toMatchObject({ cover: [{ id: 'b', cents: 1 }], problem: null });
  expect(shares({})).toEqual({ a: 333, b: 334, c: 333 });
  expect(shares({ table: ['c', 'b', 'a'] })).toEqual({ a: 333, b: 334, c: 333 });
  // Two cents are left over from 3 × 333 here: b keeps the first and c, next in the seed's order,
  // gets the second.
  expect(shares({ totalCents: 1001 })).toEqual({ a: 333, b: 334, c: 334 });
});

test('a saved split keeps its odd cents where they were until its total or people change', () => {
  const saved = ['a', 'b', 'c'].map((id) => ({ id, cents: id === 'c' ? 334 : 333 }));
  // The saved shares show that c had the odd cent, which overrules the seed's choice of b. Another
  // total or another table drops that memory and the seed decides again.
  const held = heldRounding(1000, saved, null);
  expect(shares({ held })).toEqual({ a: 333, b: 333, c: 334 });
  expect(shares({ held, totalCents: 1001 })).toEqual({ a: 333, b: 334, c: 334 });
  expect(shares({ held, table: ['a', 'b', 'c', 'd'], totalCents: 1001 })).toEqual(
    shares({ table: ['a', 'b', 'c', 'd'], totalCents: 1001 }),
  );
  // The saved shares add up to 1000, so they say nothing about a bill of 900.
  expect(heldRounding(900, saved, null)).toBeNull();
});

test('a discount on the whole bill is taken off every line of it', () => {
  const priced = (...cents: number[]) => withoutCredits(cents.map((price) => plainLine('Line', price)));
  // The credit is 550 of 5500, a tenth, so each price falls by a tenth: 20 to 18 and 35 to 31.5.
  expect(priced(2000, 3500, -550).map(({ price }) => price)).toEqual([18, 31.5]);
  expect(priced(1502, -2).map(({ price }) => price)).toEqual([15]);
  // A credit larger than the lines can't be spread over them, so both lines stay.
  expect(priced(500, -600)).toHaveLength(2);
});

test('shares go by weight, and the plan keeps the weights', () => {
  // Nobody typed a weight for a, who counts as 1. A third of 1000 is 333 and two thirds 666; the
  // cent left over goes to a.
  const { save } = split({ method: 'shares', table: ['a', 'b'], weights: { b: 2 } });
  expect(save).toEqual({
    mode: 'shares',
    shares: [
      { key: 'a', cents: 334, weight: 1 },
      { key: 'b', cents: 666, weight: 2 },
    ],
    items: [],
  });
});

// The order of the checks matters: missing people and pending items are reported even at a total
// of 0, while an amount of 0 or NaN otherwise gives no message. Money typed for someone no longer
// at the table doesn't count, so 600 + 300 leaves $1.00. Cai's kept $10.00 uses up the whole bill,
// leaving nothing to divide.
test.each<[string | null, Partial<FriendSplitInput>]>([
  ['Tick at least one person', { outIds: ['a', 'b', 'c'], totalCents: 0 }],
  ['Leave at least one friend in', { outIds: ['b', 'c'] }],
  ['Give at least one person a share', { method: 'shares', weights: { a: 0, b: 0, c: 0 } }],
  ['$1.00 left to assign', { method: 'amounts', amounts: { a: 600, b: 300, gone: 100 } }],
  ['$1.00 over the total', { method: 'amounts', amounts: { a: 600, b: 500 } }],
  [null, { method: 'amounts', amounts: { a: 600, b: 400 } }],
  ['Reading items…', { method: 'items', itemsPending: true, totalCents: 0 }],
  [
    'The items come to $5.00 more than the total. Fix an item, or change the amount.',
    { method: 'items', lines: [line('Wine', 1500)] },
  ],
  [
    'A split can’t hold a discount line yet. Take it off and lower an item instead.',
    { method: 'items', lines: [line('Wine', 500), line('Discount', -100)] },
  ],
  ['Finish the item you’re changing first.', { method: 'items', editingLine: true }],
  [
    'Cai keeps $10.00, so the total has to be more',
    { kept: new Map([['cai', 1000]]), keptLine: 'Cai keeps $10.00' },
  ],
  [null, { totalCents: 0 }],
  [null, { method: 'items', totalCents: Number.NaN }],
])('says %s', (problem, fields) => expect(split(fields).problem).toBe(problem));

test('owned lines go to their owners, everything else is shared', () => {
  const lines = [line('Bread', 1500), line('Steak', 2000, { assigned: ['b'] })];
  const result = split({ method: 'items', totalCents: 5000, lines });
  // Bread and the uncovered 1500 make 3000, or 1000 each; b pays 2000 more for the steak.
  expect(Object.fromEntries(result.cents!)).toEqual({ a: 1000, b: 3000, c: 1000 });
  expect(result).toMatchObject({ restCents: 1500, cover: null });
  expect(result.save).toMatchObject({
    mode: 'itemised',
    items: [
      { name: 'Bread', cents: 1500, owners: [] },
      { name: 'Steak', cents: 2000, owners: ['b'] },
      { name: 'Rest of the bill', cents: 1500, owners: [] },
    ],
  });
});

test('names are cut, units kept only when they fit, and people without a share left out', () => {
  const lines = [
    line('x'.repeat(100), 300, { assigned: ['b', 'c'], units: [2, 1] }, { quantity: 3, unitPrice: 1 }),
    line(' ', 700, { assigned: ['b', 'c'], units: [2, 2] }, { quantity: 3 }),
  ];
  // Units 2 + 1 match the quantity of 3 and are kept; 2 + 2 exceed it and are dropped, though the
  // owners stay.
  const [first, second] = split({ method: 'items', lines }).save!.items;
  expect(first).toEqual({
    name: 'x'.repeat(80),
    cents: 300,
    owners: ['b', 'c'],
    units: [2, 1],
    quantity: 3,
    unitPrice: 1,
    unit: null,
  });
  expect(second).toMatchObject({ name: 'Item' });
  expect(second).not.toHaveProperty('units');
});

test('without a line that costs something, items are an equal split of the whole table', () => {
  // A deleted line doesn't count as an item, so the plan is saved as equal. Here c pays too,
  // because being left out applies to the equal method only.
  const { save } = split({ method: 'items', outIds: ['c'], lines: [line('Gone', 500, 'deleted')] });
  expect(save).toMatchObject({
    mode: 'equal',
    shares: [{ cents: 333 }, { cents: 334 }, { cents: 333 }],
    items: [],
  });
});

test('whoever leaves the table leaves their lines', () => {
  const lines = [
    line('Beer', 900, { assigned: ['b', 'gone'], units: [2, 1] }),
    line('Tea', 300, { assigned: ['gone'] }),
    line('Rice', 300, { assigned: ['b'] }),
  ];
  const [beer, tea, rice] = linesAtTable(lines, ['a', 'b']);
  // Units leave with their owner, and a line whose last owner is gone becomes shared.
  expect([beer?.state, tea?.state]).toEqual([{ assigned: ['b'], units: [2] }, 'shared']);
  // A line that needs no change comes back as the same object, not a copy.
  expect(rice).toBe(lines[2]);
  expect(ownersState(['b'], [1, 2])).toEqual({ assigned: ['b'] });
});

test('saved items and modes read back', () => {
  const rest = { name: 'Rest of the bill', owners: [] as string[] };
  const wine = { name: 'Wine', owners: ['b'] };
  // The ownerless rest is made when saving, so reading it back as an item would count it as a real
  // line. With an owner it is kept.
  expect(savedLines([wine, rest])).toEqual([wine]);
  expect(savedLines([{ ...rest, owners: ['b'] }])).toHaveLength(1);
  expect([friendMode('amounts'), friendMode('x'), friendMethod('itemised'), friendMethod('x')]).toEqual([
    'exact',
    'equal',
    'items',
    'equal',
  ]);
});

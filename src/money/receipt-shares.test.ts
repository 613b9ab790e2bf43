/*
 * Checks the division of a receipt from single lines up to the explanation of one person's share.
 * `unitWeights` decides whether a line goes by units, `receiptShares` charges owners and shares
 * the rest, and `receiptSplit` adds both up. `personBreakdown` works back from finished shares to
 * the lines behind them. Most tests build their lines with one helper and use p as the payer.
 */
import {
  itemOwnerIds,
  itemsToSplitInput,
  personBreakdown,
  receiptShares,
  receiptSplit,
  type SplitItem,
  UNCLAIMED_ID,
  unclaimedCents,
  unitWeights,
} from './receipt-shares';
import { seededRandom } from './seeded-random';
import cases from './shared-cases.json';

/**
 * Owners of null make a shared line, while an empty list makes a personal line that falls to the
 * payer. The quantity counts only when units are given.
 */
const line = (
  priceCents: number,
  owners: string[] | null,
  units: number[] | null = null,
  quantity = 3,
): SplitItem => ({
  priceCents,
  isPersonal: owners !== null,
  personalUserIds: owners ?? [],
  ownerUnits: units,
  quantity: units ? quantity : null,
});

const RECEIPT = [line(100, ['a'], [1]), line(101, ['b', 'c']), line(500, null), line(100, [])];
const byId = (shares: Map<string, number>) => Object.fromEntries(shares);

test('a receipt divides by owners, units and a shared rest, its odd cents going round', () => {
  // The lines come to 801, so 200 is unexplained. With the 500 of the shared line and 67 for the
  // two units nobody took, 767 is shared, and the owners' 234 completes 1001.
  const { own, shared, parts } = receiptShares(1001, RECEIPT, ['a', 'b', 'c'], 'p');
  expect(byId(own)).toEqual({ a: 33, b: 51, c: 50, p: 100 });
  expect(byId(shared)).toEqual({ a: 256, b: 255, c: 256 });
  expect(parts.map(byId)).toEqual([{ a: 33 }, { b: 51, c: 50 }, {}, { p: 100 }]);
  expect([...receiptSplit(1001, RECEIPT, ['a', 'b', 'c'], 'p')]).toEqual([
    ['a', 289],
    ['b', 306],
    ['c', 306],
    ['p', 100],
  ]);
  // One cent more makes the shared rest 768, which divides evenly by three. The turn also starts
  // from the total, so the odd cent of the 101 line now falls to c instead of b.
  expect(byId(receiptSplit(1002, RECEIPT, ['a', 'b', 'c'], 'p'))).toEqual({ a: 289, b: 306, c: 307, p: 100 });
});

test.each(cases.receiptSplit)('$why', ({ cents, lines, shares }) => {
  // An empty owner list in these cases means a shared line, so it has to become null; left as it
  // is, the payer would be charged.
  const items = lines.map((one) => line(one.cents, one.owners.length ? one.owners : null));
  expect(byId(receiptSplit(cents, items, Object.keys(shares), 'p'))).toEqual(shares);
});

test('personal lines above the total are paid in full and nothing is shared', () => {
  // The lines exceed the total by 200, and the shared 100 does not cover that, so the pool is
  // -100. Nothing is shared out or taken off, and b has no entry at all.
  expect(byId(receiptSplit(500, [line(600, ['a']), line(100, null)], ['a', 'b'], 'p'))).toEqual({ a: 600 });
});

test('units that nobody took go into the shared rest', () => {
  const claimed = line(1001, ['a', 'b'], [2, 1], 4);
  expect(unitWeights(claimed)).toEqual({ ids: ['a', 'b', UNCLAIMED_ID], weights: [2, 1, 1] });
  expect(unclaimedCents(claimed)).toBe(250);
  // The unclaimed unit is worth 250 and is left out of `own`: 501 + 250 + 250 = 1001.
  expect(byId(receiptShares(1001, [claimed], ['c'], 'p').own)).toEqual({ a: 501, b: 250 });
  expect(unclaimedCents(line(1001, ['a', 'b'], [2, 2], 4))).toBe(0);
});

// Null makes the owners share the line equally. Units must be whole, match the owners one to one
// and not exceed a whole quantity; here 3 + 2 is more than 4.
test.each([
  ['more units than there are', line(100, ['a', 'b'], [3, 2], 4)],
  ['half a unit', line(100, ['a', 'b'], [1.5, 1], 4)],
  ['a weight', line(100, ['a'], [1], 0.75)],
  ['a count for one owner of two', line(100, ['a', 'b'], [1], 4)],
  ['a shared line', { ...line(100, null), ownerUnits: [1], quantity: 4 }],
])('no division by units with %s', (_, item) => {
  expect(unitWeights(item)).toBeNull();
});

test('with anything to share, own and shared cents add up to the total', () => {
  const random = seededRandom(2);
  const people = ['a', 'b', 'c', 'd'];
  const some = () => people.filter(() => random.next() < 0.5);
  for (let round = 0; round < 2000; round++) {
    const items = Array.from({ length: random.whole(0, 6) }, () => {
      const owners = random.next() < 0.6 ? some() : null;
      // Units and quantity are drawn separately, so some lines claim more units than they have and
      // are shared equally.
      const units = owners && random.next() < 0.5 ? owners.map(() => random.whole(1, 3)) : null;
      return line(random.whole(-300, 2000), owners, units, random.whole(1, 12));
    });
    // Discounts are not subtracted here, so the total stays above what the lines come to and there
    // is something to share.
    const total = items.reduce((sum, item) => sum + Math.max(0, item.priceCents), random.whole(2000, 4000));
    const shares = receiptSplit(total, items, people, 'p');
    expect([...shares.values()].reduce((sum, cents) => sum + cents, 0)).toBe(total);
  }
});

test('owners are read from new rows and old ones', () => {
  // The list of owners wins over the single id when it has entries, and a line that is not
  // personal has no owners whatever ids it carries.
  const row = { price: 1.005, is_personal: true, personal_user_id: 'a', personal_user_ids: null };
  expect(itemOwnerIds(row)).toEqual(['a']);
  expect(itemOwnerIds({ ...row, personal_user_ids: ['b', 'c'] })).toEqual(['b', 'c']);
  expect(itemOwnerIds({ ...row, is_personal: false })).toEqual([]);
  expect(itemsToSplitInput([{ ...row, owner_units: [1], quantity: 2 }])).toEqual([
    { priceCents: 100, isPersonal: true, personalUserIds: ['a'], ownerUnits: [1], quantity: 2 },
  ]);
});

test('a share is explained by the lines that are the person’s own', () => {
  const rows = [
    {
      name: 'Avocados',
      price: 6,
      is_personal: true,
      personal_user_ids: ['b', 'a'],
      owner_units: [1, 2],
      quantity: 3,
    },
    { name: 'Cheese', price: 3, is_personal: true, personal_user_ids: ['a', 'b'] },
    { name: 'Gum', price: 2, is_personal: true, personal_user_ids: [] },
    { name: 'Bread', price: 9, is_personal: false },
  ];
  const shares = new Map([
    ['a', 1250],
    ['b', 550],
    ['p', 200],
  ]);
  // Units follow the order of the owner ids, so a takes 2 of 3 avocados, worth 4. The shared part
  // is what remains of the given share, 12.50 - 4 - 1.50 = 7, and not an equal part of the bread.
  expect(personBreakdown(shares, rows, 'a', 'p')).toEqual({
    own: [
      { name: 'Avocados', amount: 4, owners: 2, units: 2, quantity: 3 },
      { name: 'Cheese', amount: 1.5, owners: 2 },
    ],
    shared: 7,
  });
  // The gum has no owner and falls to the payer, who counts as its one owner. It uses up the whole
  // 200, so nothing shared remains.
  expect(personBreakdown(shares, rows, 'p', 'p')).toEqual({
    own: [{ name: 'Gum', amount: 2, owners: 1 }],
    shared: 0,
  });
});

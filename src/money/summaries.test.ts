/*
 * Checks the figures and short texts that sum up money and groups: percentages, spending by
 * category, the value of a purchase, even shares, counted words and group captions. The tests
 * share no state, and the one with random values uses a fixed seed so that a failure repeats.
 */
import { assetCurrentValue } from './asset-value';
import { evenShareOf } from './even-share';
import { groupTileCaption } from './group-caption';
import { categoryShares, chipIns, largestRemainder, spendByCategory } from './percentages';
import { seededRandom } from './seeded-random';
import { capitalised, plural } from './text';

// 5000 of 11000 is 45.45% and 3000 is 27.27%; the floors make 99, so the missing point goes to the
// largest fraction, giving 46. Equal fractions favour the first, and all zeros stay zeros.
test.each([
  [
    [1, 1, 1],
    [34, 33, 33],
  ],
  [
    [5000, 3000, 3000],
    [46, 27, 27],
  ],
  [
    [0, 0],
    [0, 0],
  ],
  [[], []],
])('%p in percent is %p', (values, percents) => {
  expect(largestRemainder(values)).toEqual(percents);
});

test('percentages always add up to 100', () => {
  const random = seededRandom(4);
  for (let round = 0; round < 1000; round++) {
    const values = Array.from({ length: random.whole(1, 9) }, () => random.whole(0, 5000));
    const sum = largestRemainder(values).reduce((total, percent) => total + percent, 0);
    expect(sum).toBe(values.some((value) => value > 0) ? 100 : 0);
  }
});

// The negative payment is left out of the base: 300 of 401 is 74.8%, shown as 75%, where a base of
// 301 would give nearly 100%.
test('who chipped in and where the money went, largest first', () => {
  expect(
    chipIns([
      { userId: 'b', paidCents: -100 },
      { userId: 'c', paidCents: 100 },
      { userId: 'a', paidCents: 300 },
      { userId: 'd', paidCents: 1 },
    ]),
  ).toEqual([
    { userId: 'a', paidCents: 300, percent: '75%' },
    { userId: 'c', paidCents: 100, percent: '25%' },
    { userId: 'd', paidCents: 1, percent: '0%' },
    { userId: 'b', paidCents: -100, percent: '0%' },
  ]);
  const spent = [
    { amount: 1.1, category: null },
    { amount: 6.6, category: 'rent' },
    { amount: 2.2, category: 'food' },
  ];
  // The callback maps both null and food to other, so their 110 and 220 cents merge into one entry
  // with a count of 2.
  expect(spendByCategory(spent, (stored) => (stored === 'rent' ? stored : 'other'))).toEqual([
    { category: 'rent', cents: 660, count: 1, percent: 67, fraction: 2 / 3 },
    { category: 'other', cents: 330, count: 2, percent: 33, fraction: 1 / 3 },
  ]);
  // A total of zero must give a fraction of 0, not the NaN of 0 / 0.
  expect(categoryShares([{ category: 'rent', cents: 0, count: 1 }])[0]?.fraction).toBe(0);
});

// Calendar months count, not days: 15 January 2023 to 1 January 2024 is 12 of 24 months, so half
// of 1200 is left. The value stops at 0 and, before the purchase date, at the full price.
test.each([
  ['2023-01-15', new Date(2024, 0, 1), 600],
  ['2023-01-31', new Date(2024, 0, 31), 600],
  ['2023-01-15', new Date(2025, 0, 1), 0],
  ['2023-01-15', new Date(2030, 0, 1), 0],
  ['2024-02-01', new Date(2024, 0, 31), 1200],
])('something bought on %s', (bought, now, value) => {
  expect(assetCurrentValue(1200, bought, 24, now)).toBe(value);
});

// Shares a cent apart still count as even and zero shares are ignored, but a single share gives
// null.
test.each([
  [[33.34, 33.33, 33.33], '$33.33'],
  [[10, 10, 0], '$10.00'],
  [[10, 20], null],
  [[10], null],
  [null, null],
])('the even share of %p is %p', (amounts, text) => {
  expect(
    evenShareOf(
      amounts?.map((amount) => ({ amount })),
      'AUD',
    ),
  ).toBe(text);
});

test('counted and capital words', () => {
  expect([0, 1, 2].map((count) => plural(count, 'expense'))).toEqual([
    '0 expenses',
    '1 expense',
    '2 expenses',
  ]);
  expect(plural(2, 'person', 'people')).toBe('2 people');
  expect([capitalised(' élan vital '), capitalised(' ')]).toEqual(['Élan vital', '']);
});

// Only a trip that is active loses its member count; an active house keeps it.
test('a group is told by its members, a trip under way as one', () => {
  const tile = (type: string, status: string, member_count: number) =>
    groupTileCaption({ type, status, member_count });
  expect([tile('trip', 'active', 3), tile('trip', 'ended', 3), tile('house', 'active', 1)]).toEqual([
    'Active trip',
    '3 members',
    '1 member',
  ]);
});

/*
 * Covers dividing a bill in an editable table and reading a saved split back. The table tests type
 * into one row and check how the unlocked rows absorb the difference, first with fixed numbers and
 * then with random ones. The reading tests share one split, its share rows and one friend, and
 * vary the viewer, the payer or the items. The last test passes no share rows, which sends
 * readSplit down its path through the ledger entries.
 */
import { rebalanceShares, sliderLimit, splitRemainder } from './amount-table';
import { readSplit, splitLedgerEffect } from './friend-split';
import type { FriendSplitItemRecord, FriendSplitShareRecord } from './records';
import { seededRandom } from './seeded-random';

const free = [false, false, false];

// Columns are the rows before, the edited index, the typed cents, the locks and the rows after,
// for a total of 1000. With row 2 locked at 200, typing 700 leaves 100 for row 1. When every other
// row is locked, 1200 stands although it exceeds the total.
test.each([
  ['the rest goes to the free row', [500, 300, 200], 0, 700, [false, false, true], [700, 100, 200]],
  ['rows at nothing share the rest equally', [0, 0, 0], 0, 300, free, [300, 350, 350]],
  ['no more than there is', [500, 500, 0], 0, 1200, free, [1000, 0, 0]],
  ['nobody free to give way', [500, 0, 0], 0, 1200, [false, true, true], [1200, 0, 0]],
  ['less than nothing', [500, 500, 0], 0, -5, free, [0, 1000, 0]],
])('typing an amount: %s', (_, rows, index, typed, locked, result) => {
  expect(rebalanceShares(rows, index, typed, locked, 1000)).toEqual(result);
});

test('the caller may decide who gets the odd cents', () => {
  const spread = jest.fn((cents: number) => [0, cents]);
  expect(rebalanceShares([1, 600, 300], 0, 99, free, 1000, spread)).toEqual([99, 0, 901]);
  // The callback gets the 901 cents left of 1000, the present amounts of the free rows and their
  // indexes; its answer fills those rows in that order.
  expect(spread).toHaveBeenCalledWith(901, [600, 300], [1, 2]);
});

test('a table with a free row always adds up', () => {
  const random = seededRandom(5);
  for (let round = 0; round < 1000; round++) {
    const total = random.whole(1, 100_000);
    let rows = Array.from({ length: random.whole(2, 6) }, () => 0);
    const locked = rows.map(() => false);
    // The last row is never typed into or locked, so there is still a row to take up the rest.
    for (let index = 0; index < rows.length - 1; index++) {
      // The limit has to be read before the edit, which changes the rows it depends on.
      const limit = sliderLimit(rows, index, locked, total);
      rows = rebalanceShares(rows, index, random.whole(0, 120_000), locked, total);
      locked[index] = true;
      expect(rows[index]).toBeLessThanOrEqual(limit);
      expect(splitRemainder(total, rows).leftCents).toBe(0);
    }
  }
});

// Having nothing left over is not enough to be ready: 1000 on a single row and a total of 0 are
// both refused.
test.each([
  [1000, [500, 500], { leftCents: 0, ready: true }],
  [1000, [1000, 0], { leftCents: 0, ready: false }],
  [1000, [1200, 0], { leftCents: -200, ready: false }],
  [0, [0], { leftCents: 0, ready: false }],
])('a total of %d over %p: %p', (total, rows, remainder) => {
  expect(splitRemainder(total, rows)).toEqual(remainder);
});

test('a split moves the ledgers of friends with a share', () => {
  // The null row is the owner's own and g has no share, so only f's ledger moves.
  expect([...splitLedgerEffect([null, 'f', 'g'], [400, 300, 0])]).toEqual([['f', 300]]);
});

const split = {
  id: 's',
  owner_id: 'ana',
  total: 10,
  extra: 1,
  my_share: 4,
  split_mode: null,
  paid_by_friend_id: 'f' as string | null,
};
const share = (fields: Partial<FriendSplitShareRecord>): FriendSplitShareRecord => ({
  split_id: 's',
  friend_id: null,
  user_id: null,
  display_name: null,
  avatar_url: null,
  amount: 5,
  weight: null,
  created_at: '',
  ...fields,
});
/**
 * The first two rows add up to 990 of 1000 cents, which gives the 10 missing cents below; the
 * third belongs to another split and must be ignored.
 */
const shares = [
  share({ user_id: 'ana', display_name: 'Ana P' }),
  share({ friend_id: 'f', user_id: 'bo', display_name: 'Bo K', amount: 4.9 }),
  share({ split_id: 'other', friend_id: 'g' }),
];
const friends = [{ id: 'f', name: 'Bobby' }];
const item = (fields: Partial<FriendSplitItemRecord>): FriendSplitItemRecord => ({
  split_id: 's',
  position: 1,
  name: 'Pizza',
  price: 9,
  quantity: 3,
  unit_price: 3,
  unit: null,
  for_owner: true,
  friend_ids: ['f'],
  user_ids: ['bo'],
  user_units: [2, 1],
  ...fields,
});
/**
 * Without a viewer, readSplit falls back to the split's owner.
 */
const names = (viewer?: string) =>
  readSplit(split, [], friends, shares, [], viewer).shares.map(
    (row) => `${row.name}${row.paid ? ' paid' : ''}`,
  );

test('everybody reads a split with themselves as "You", whoever paid first', () => {
  // The owner sees the name from their own ledger, Bobby; bo sees display names from the share
  // rows. The payer moves to the front in both.
  expect(names()).toEqual(['Bobby paid', 'You']);
  expect(names('bo')).toEqual(['You paid', 'Ana P']);
  expect(readSplit(split, [], friends, shares)).toMatchObject({
    totalCents: 1000,
    extraCents: 100,
    iPaid: false,
    mode: 'equal',
    fromShares: true,
    missingCents: 10,
  });
});

test('a payer without a share gets a line of nothing', () => {
  // No share row has this friend id, so a paid line of 0 cents is added, and the friend list has
  // no name for it.
  const paidByOther = { ...split, paid_by_friend_id: 'gone' };
  expect(readSplit(paidByOther, [], friends, shares).shares[0]).toMatchObject({
    name: 'Someone',
    friendId: 'gone',
    cents: 0,
    paid: true,
  });
});

test('items name their owners and the units of each', () => {
  // Cola is passed first but has position 2, so sorting must put Pizza ahead. Its null user_ids
  // make the reader fall back to friend_ids.
  const items = [
    item({ position: 2, name: 'Cola', for_owner: false, user_ids: null, user_units: null }),
    item({}),
  ];
  const [pizza, cola] = readSplit(split, [], friends, shares, items, 'bo').items;
  expect(pizza).toEqual({
    name: 'Pizza',
    cents: 900,
    owners: [
      { friendId: null, userId: 'ana', name: 'Ana P' },
      { friendId: 'f', userId: 'bo', name: 'You' },
    ],
    units: [2, 1],
    quantity: 3,
    unitPrice: 3,
    unit: null,
  });
  expect(cola).toMatchObject({ owners: [{ friendId: 'f', userId: null, name: 'Bobby' }], units: null });
  // With no friends to look up, f is named through the share row, whose account is the viewer's.
  const [, unknownRow] = readSplit(split, [], [], shares, items, 'bo').items;
  expect(unknownRow?.owners).toMatchObject([{ name: 'You' }]);
  // Two friends but one account: the two counts match the two owners found, yet one owner is
  // missing, so the units are dropped.
  const incomplete = item({ friend_ids: ['f', 'g'], user_units: [2, 1] });
  expect(readSplit(split, [], friends, shares, [incomplete]).items[0]?.units).toBeNull();
});

test('an old split is rebuilt from the ledger', () => {
  const entry = (friend_id: string, kind: 'they_owe' | 'i_owe', amount: number) => ({
    split_id: 's',
    friend_id,
    kind,
    amount,
  });
  const read = (...entries: ReturnType<typeof entry>[]) =>
    readSplit(split, entries, friends).shares.map(
      (row) => `${row.name} ${row.cents}${row.paid ? ' paid' : ''}`,
    );
  // An i_owe entry means the friend paid, and its 4 is the owner's share; Bobby gets the remaining
  // 1000 - 400 = 600.
  expect(read(entry('f', 'i_owe', 4))).toEqual(['Bobby 600 paid', 'You 400']);
  expect(read(entry('f', 'they_owe', 4), entry('g', 'they_owe', 2))).toEqual([
    'You 400 paid',
    'Bobby 400',
    'Someone 200',
  ]);
});

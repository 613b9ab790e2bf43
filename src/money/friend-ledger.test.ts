/*
 * Pins down how one stored entry reads from both sides of a friendship, and how the resulting
 * lines add up to balances and an order. Signs come from a case table in JSON; the other tests
 * build small literal rows and compare whole results, so an extra or missing row fails too. The
 * later tests cover text built around the ledger: settle-up captions and links, the exported
 * history, and the picker's sections and suggestions.
 */
import {
  balancesByFriend,
  ENTRY_SIGN,
  ledgerLines,
  MIRROR_KIND,
  netPosition,
  orderedLines,
  signedCents,
} from './friend-ledger';
import { descriptionSuggestions, pickerNextLabel, pickerSections } from './friend-picker';
import type { EntryKind } from './records';
import { isSettleUpIou, settleUpHref, settleUpIouCaption, settleUpIouExplainer } from './settle-up-iou';
import cases from './shared-cases.json';
import { unlinkHistoryTable } from './unlink-history';

test.each(cases.ledgerSigns)('$kind moves both balances as in the database', (shared) => {
  const kind = shared.kind as EntryKind;
  expect(MIRROR_KIND[kind]).toBe(shared.mirror);
  // Cases hold cents while signedCents takes an amount in whole units, hence the division by 100.
  expect(signedCents(kind, shared.cents / 100)).toBe(shared.writer);
  expect(signedCents(MIRROR_KIND[kind], shared.cents / 100)).toBe(shared.other);
  // A case of zero cents would fail here, since Math.sign gives 0 and every sign in the table is 1
  // or -1.
  expect(ENTRY_SIGN[kind]).toBe(Math.sign(shared.writer));
});

/**
 * The first two rows are one shared ledger, each owner's row pointing at the other's; the third
 * has no counterpart.
 */
const FRIENDS = [
  { id: 'a-about-b', owner_id: 'a', linked_friend_id: 'b-about-a' },
  { id: 'b-about-a', owner_id: 'b', linked_friend_id: 'a-about-b' },
  { id: 'a-about-c', owner_id: 'a', linked_friend_id: null },
];
const entry = (owner_id: string, friend_id: string, kind: EntryKind, amount: number) => ({
  owner_id,
  friend_id,
  kind,
  amount,
});

test('both sides of a shared ledger see the same entry, each from their own side', () => {
  const entries = [entry('a', 'a-about-b', 'they_owe', 20), entry('z', 'unknown', 'i_owe', 5)];
  // The entry about 'unknown' matches no row of the viewer, so it yields no line.
  expect(ledgerLines(entries, FRIENDS, 'a')).toEqual([
    { entry: entries[0], friendId: 'a-about-b', kind: 'they_owe', cents: 2000, mine: true },
  ]);
  // The entry names a's row, which b reaches through linked_friend_id; the kind is mirrored and
  // 2000 turns into -2000.
  expect(ledgerLines(entries, FRIENDS, 'b')).toEqual([
    { entry: entries[0], friendId: 'b-about-a', kind: 'i_owe', cents: -2000, mine: false },
  ]);
});

test('balances per friend make the net position', () => {
  const line = (friendId: string, cents: number) => ({ friendId, cents });
  const lines = [line('x', 2500), line('y', -500), line('x', -500), line('z', 300), line('z', -300)];
  expect([...balancesByFriend(lines)]).toEqual([
    ['x', 2000],
    ['y', -500],
    ['z', 0],
  ]);
  // Lines are summed per friend first: x counts as 2000 owed, not as 2500 owed and 500 owing. The
  // zero of z adds to neither side.
  expect(netPosition(lines)).toEqual({ owedToMeCents: 2000, iOweCents: 500, netCents: 1500 });
});

test('lines come newest first, by day and then by the moment of writing', () => {
  const line = (occurred_on: string, created_at: string) => ({ entry: { occurred_on, created_at } });
  // The line of day 1 has the latest created_at and still comes last, because that field only
  // breaks ties within a day.
  const sorted = orderedLines([line('1', 'z'), line('2', 'a'), line('2', 'b')]);
  expect(sorted.map((row) => row.entry.occurred_on + row.entry.created_at)).toEqual(['2b', '2a', '1z']);
});

test('an IOU of a settle-up is changed only there', () => {
  const iou = { settlement_transfer_id: 't1' };
  // A status that is not known counts as still open; only 'paid' releases the IOU here.
  expect([undefined, 'iou', 'paid'].map((status) => isSettleUpIou(iou, status))).toEqual([true, true, false]);
  expect(isSettleUpIou({ settlement_transfer_id: null })).toBe(false);
  expect(settleUpIouExplainer({ groupName: ' Beach house ', groupId: 'g1', groupType: 'trip' })).toBe(
    'From the Beach house settle-up. To change it, undo the IOU there.',
  );
  expect(settleUpIouExplainer({ groupName: ' ', groupId: null, groupType: 'trip' })).toBe(
    'From a settle-up. It can only be changed there, not here.',
  );
  expect(settleUpIouCaption({ groupName: 'The Nest' })).toBe('From the Nest settle-up');
  expect([
    settleUpHref({ groupId: 'g1', groupType: 'house' }),
    settleUpHref({ groupId: 'g1', groupType: 'house', settlementId: 's1' }),
    settleUpHref({ groupId: 'g1', groupType: 'trip', settlementId: 's1' }),
    settleUpHref({ groupId: 'g1', groupType: 'club' }),
  ]).toEqual([
    '/settle?group=g1',
    '/settle?group=g1&settlement=s1',
    '/trip-settle?group=g1&settlement=s1',
    null,
  ]);
});

test('the history of an unlinked ledger is a table that no spreadsheet runs', () => {
  const row = (owner_id: string, note: string | null, split: string | null = null) => ({
    ...entry(owner_id, '', 'i_paid', 12.5),
    occurred_on: '2024-03-05',
    note,
    split,
  });
  // Ana's row is told from the viewer's side, so her i_paid becomes "Ana paid you" with a negative
  // amount. Cells starting with = or @ get a leading apostrophe, and the carriage return becomes a
  // space so that what follows it cannot start a new row.
  const table = unlinkHistoryTable(
    [
      row('ana', 'rent, "half"'),
      row('me', '=HYPERLINK("http://evil")', '@home'),
      row('me', 'Pizza\r=HYPERLINK()'),
      row('me', null),
    ],
    'me',
    'Ana',
  );
  expect(table.split('\n')).toEqual([
    'Date,Written by,What,Amount,Note,Bill',
    '2024-03-05,Ana,Ana paid you,-12.50,"rent, ""half""",',
    `2024-03-05,You,You paid Ana,12.50,"'=HYPERLINK(""http://evil"")",'@home`,
    '2024-03-05,You,You paid Ana,12.50,Pizza =HYPERLINK(),',
    '2024-03-05,You,You paid Ana,12.50,,',
  ]);
});

test('the people of the newest lines are offered first', () => {
  const lines = ['f', 'f', 'stranger', 'e', 'd', 'c', 'b', 'a'].map((friendId) => ({ friendId }));
  // The repeated f takes one place and the stranger none; a would be the sixth recent person,
  // beyond the default limit of five, and stays in the full list.
  expect(pickerSections(['a', 'b', 'c', 'd', 'e', 'f', 'g'], lines)).toEqual({
    recents: ['f', 'e', 'd', 'c', 'b'],
    all: ['a', 'g'],
  });
  expect([0, 1, 2].map(pickerNextLabel)).toEqual(['Next', 'Next · 1 person', 'Next · 2 people']);
});

test.each([
  [' g', ['Groceries', 'Gas', 'Gym']],
  ['groceries', []],
  ['', []],
])('earlier descriptions for "%s": %p', (typed, offered) => {
  // For " g", the second groceries is a duplicate once trimmed and lowercased, and Garden falls
  // past the limit of three. A description typed in full offers nothing.
  const earlier = ['Groceries', 'groceries ', 'Rent', 'Gas', 'Gym', 'Garden'];
  expect(descriptionSuggestions(earlier, typed)).toEqual(offered);
});

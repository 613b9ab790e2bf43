/*
 * Checks the words, signs and paging of a two-person ledger, mostly as tables of input and
 * expected text. Rows are built from one sample IOU, and the payment helper also works out a
 * matching balance, which the code under test needs to find the debt before the payment. Positive
 * cents mean that the friend owes the viewer, and amounts are in cents except split_total, which
 * is in currency units.
 */
import {
  canRemind,
  clampPart,
  iouKind,
  iouParts,
  iouSentenceLead,
  iouToast,
  paymentToast,
  settleCaption,
  settleKind,
} from './iou';
import { directLedgerTable } from './ledger-export';
import { appendPage, cursorAfter, isLastPage, newestCreatedAt, rowsWrittenSince } from './ledger-paging';
import { bucketRows, clearedLine, paymentOutcome, rowCaption, rowTitle } from './ledger-rows';
import { firstNameOf, firstNameOr, shortNames } from './person-labels';
import type { DirectLedgerRow, EntryKind } from './records';
import cases from './shared-cases.json';
import { firstIou } from './testing';

const row = (fields: Partial<DirectLedgerRow>): DirectLedgerRow => ({ ...firstIou, ...fields });

/** A payment of the friend's (positive) or of the viewer's (negative debt before it). */
const payment = (owedBefore: number, paid: number, fields: Partial<DirectLedgerRow> = {}) => {
  // A debt of zero counts as the friend's side, so payment(0, 8000) is a they_paid row that had
  // nothing to clear.
  const friendPays = owedBefore >= 0;
  const signed_cents = friendPays ? -paid : paid;
  // The balance must include the payment itself, since paymentOf subtracts signed_cents to get
  // back to the earlier debt. For payment(-5000, 3000) the balance is -2000, and -2000 - 3000
  // gives -5000 again.
  return row({
    kind: friendPays ? 'they_paid' : 'i_paid',
    signed_cents,
    balance_after_cents: owedBefore + signed_cents,
    ...fields,
  });
};

// A carried row with a note of its own is worded as an IOU, and a split of one way leaves out the
// ways. An overpayment has no outcome, so its title falls back to who paid whom.
test.each([
  [
    'carried over',
    row({ source: 'carry', split_id: 's' }),
    'Carried-over balance',
    'When the ledger was unlinked · 5 Mar',
  ],
  [
    'what a group left between two who share no ledger',
    row({ source: 'carry', note: 'Settle-up · Home' }),
    'Settle-up · Home',
    'You lent Ana · 5 Mar',
  ],
  [
    'a bill the viewer paid',
    row({ split_id: 's', split_description: ' Dinner ', split_total: 1090, split_ways: 3 }),
    'Dinner',
    'You paid $1,090.00 · split 3 ways · 5 Mar',
  ],
  [
    'a bill without details',
    row({ split_id: 's', signed_cents: -5, split_ways: 1 }),
    'Split',
    'Ana paid · 5 Mar',
  ],
  ['an IOU', row({ note: ' taxi ' }), 'taxi', 'You lent Ana · 5 Mar'],
  ['an IOU of the viewer', row({ kind: 'i_owe' }), 'IOU', 'Ana lent you · 5 Mar'],
  ['all paid back', payment(5000, 5000, { method: 'bank_transfer' }), 'Settled up', 'Bank transfer · 5 Mar'],
  ['part paid back', payment(-5000, 3000, { note: 'half · now' }), 'Part paid back', 'half · now · 5 Mar'],
  ['too much paid back', payment(5000, 8000), 'Ana paid you back', 'Payment · 5 Mar'],
  ['paid without owing', row({ kind: 'i_paid' }), 'You paid Ana back', 'Payment · 5 Mar'],
])('%s', (_, line, title, caption) => {
  expect([rowTitle(line, 'Ana'), rowCaption(line, 'Ana')]).toEqual([title, caption]);
});

// Paying 8000 against 5000 gives no outcome but still clears the whole debt, and the balance of
// -3000 becomes "You owe Ana $30.00". With no debt before the payment, or with an IOU, both
// results are null.
test.each([
  [payment(5000, 3000), 'part', { cleared: 'Cleared $30.00 of what Ana owed you', after: null }],
  [payment(5000, 5000), 'settled', { cleared: 'Cleared the $50.00 Ana owed you', after: null }],
  [
    payment(5000, 8000),
    null,
    { cleared: 'Cleared the $50.00 Ana owed you', after: 'You owe Ana $30.00 after it' },
  ],
  [
    payment(-5000, 8000),
    null,
    { cleared: 'Cleared the $50.00 you owed Ana', after: 'Ana owes you $30.00 after it' },
  ],
  [payment(0, 8000), null, null],
  [row({}), null, null],
])('what a payment cleared', (line, outcome, cleared) => {
  expect([paymentOutcome(line), clearedLine(line, 'Ana')]).toEqual([outcome, cleared]);
});

test('rows gather by month, in runs', () => {
  // The second March run stays separate because bucketRows compares a row with the latest run
  // alone; rows have to come sorted for each month to appear once.
  const months = bucketRows(
    ['2024-03-05', '2024-03-01', '2024-02-28', '2024-03-02'].map((occurred_on) => ({ occurred_on })),
  );
  expect(months.map(({ label, rows }) => `${label} ${rows.length}`)).toEqual([
    'March 2024 2',
    'February 2024 1',
    'March 2024 1',
  ]);
  // A seat keeps its number, without which two seats would read the same, and a blank name comes
  // back unchanged.
  expect(['  Ana Lopez', 'Seat 12', 'Seat', ' '].map(firstNameOf)).toEqual(['Ana', 'Seat 12', 'Seat', ' ']);
  // Here a blank or null name gives way to the fallback word.
  expect(['Seat 2', ' ', null].map((name) => firstNameOr(name, 'them'))).toEqual(['Seat 2', 'them', 'them']);
});

test.each(cases.shortNames)('people of one first name: $why', ({ people }) => {
  // The index serves as id, so that people of the same name stay distinct.
  const named = people.map(([name, username], id) => ({ id: `${id}`, name: name!, username }));
  // The third item of each person is the expected short name, compared in the order of the people.
  expect([...shortNames(named).values()]).toEqual(people.map(([, , short]) => short));
});

test('a ledger goes on after its last row, without repeating any', () => {
  expect(cursorAfter([])).toBeNull();
  expect(cursorAfter([row({}), row({ id: 'r2' })])).toEqual({
    occurredOn: '2024-03-05',
    createdAt: '2024-03-05T10:00:00Z',
    id: 'r2',
  });
  // Ids count up from 0, so a shorter page holds the same ids as the start of a longer one.
  const page = (size: number) => Array.from({ length: size }, (_, index) => ({ id: String(index) }));
  // A full page of 30 is not taken for the last, even if nothing follows it; the next load then
  // comes back empty and ends the paging.
  expect([isLastPage(page(29)), isLastPage(page(30)), isLastPage([], 100)]).toEqual([true, false, true]);
  // Ids 0 and 1 are held already, so just id 2 is added.
  expect(appendPage(page(2), page(3))).toEqual(page(3));
});

test('rows that arrived since the last load are known by their moment', () => {
  const rows = [
    { id: 'old', created_at: '2024-03-05T10:00:00Z' },
    { id: 'odd', created_at: '?' },
    { id: 'new', created_at: '2024-03-05T10:00:01Z' },
  ];
  // The unreadable date of "odd" is dropped; as NaN it would otherwise turn the newest moment into
  // NaN, and no row would count as later.
  const before = newestCreatedAt(rows.slice(0, 2));
  // The comparison is strict, so "old", written at exactly that moment, does not count as new.
  expect([...rowsWrittenSince(rows, before)]).toEqual(['new']);
  // Without an earlier moment to compare with, no row is marked as new.
  expect([newestCreatedAt(rows.slice(1, 2)), rowsWrittenSince(rows, null).size]).toEqual([null, 0]);
});

test('a ledger becomes a table that no spreadsheet runs', () => {
  // The texts begin with signs that a spreadsheet takes for a formula, or hold commas, quotes and
  // a carriage return that would disturb the table.
  const rows = [
    row({ note: '-2+3' }),
    payment(5000, 5000, { mine: false, note: 'cash, "old" · notes' }),
    row({ split_id: 's', split_total: 1234.5, signed_cents: -5 }),
    row({ note: 'line\rfeed' }),
  ];
  // An apostrophe goes before a cell that begins with "=" or "-", but not before "You lent =Ana",
  // where the sign is inside. Amounts stay plain numbers, so -50.00 has none.
  expect(directLedgerTable(rows, '=Ana Lopez').split('\n')).toEqual([
    'Date,What,Detail,Amount,Written by',
    "2024-03-05,'-2+3,You lent =Ana,50.00,You",
    `2024-03-05,'=Ana paid you back,"cash, ""old"" · notes",-50.00,'=Ana Lopez`,
    `2024-03-05,Split,"'=Ana paid $1,234.50",-0.05,You`,
    '2024-03-05,line feed,You lent =Ana,50.00,You',
  ]);
  expect(directLedgerTable([], 'Ana')).toBe('Date,What,Detail,Amount,Written by');
});

test.each<[EntryKind, 'out' | 'in', 'loan' | 'repayment']>([
  ['they_owe', 'out', 'loan'],
  ['i_paid', 'out', 'repayment'],
  ['i_owe', 'in', 'loan'],
  ['they_paid', 'in', 'repayment'],
])('%s is money going %s as a %s', (kind, direction, type) => {
  // Checking both directions keeps iouKind and iouParts exact inverses of each other.
  expect(iouKind(direction, type)).toBe(kind);
  expect(iouParts(kind)).toEqual({ direction, type });
});

// The paid amount is positive whoever pays; the sign of the balance tells whose debt shrinks.
test.each([
  [5000, 5000, 'Clears the balance', 'Payment recorded · all square with Ana'],
  [5000, 2000, 'Ana will still owe $30.00', 'Payment recorded · Ana will still owe $30.00'],
  [-5000, 2000, "You'll still owe Ana $30.00", "Payment recorded · You'll still owe Ana $30.00"],
])('with a balance of %d, paying %d: %s', (balance, paid, caption, toast) => {
  expect([settleCaption(balance, paid, 'Ana'), paymentToast(balance, paid, 'Ana')]).toEqual([caption, toast]);
});

test('a logged IOU says who owes whom', () => {
  expect([iouSentenceLead('out', 'Ana'), iouSentenceLead('in', 'Ana')]).toEqual([
    'Ana will owe you ',
    'You will owe Ana ',
  ]);
  expect([iouToast('out', 'Ana', 1050), iouToast('in', 'Ana', 1050)]).toEqual([
    'IOU logged · Ana owes you $10.50',
    'IOU logged · You owe Ana $10.50',
  ]);
  // A balance of zero is settled as the viewer's payment, unlike in the payment helper above.
  expect([1, 0, -1].map(settleKind)).toEqual(['they_paid', 'i_paid', 'i_paid']);
});

// A part lies between 1 and one cent less than the balance, whose sign is ignored: 500 against 300
// becomes 299. A balance of one cent has no room for a part and gives 0.
test.each([
  [500, 300, 299],
  [0, 300, 1],
  [120.6, -300, 121],
  [5, 1, 0],
  [5, -1, 0],
])('a part payment of %d against %d is %d', (cents, balance, part) => {
  expect(clampPart(cents, balance)).toBe(part);
});

test('a friend who owes is reminded once in 24 hours', () => {
  const now = new Date('2024-03-06T10:00:00Z');
  expect(canRemind(100, null, now)).toBe(true);
  // Exactly 24 hours is long enough; the 23 hours of the next case are not.
  expect(canRemind(100, '2024-03-05T10:00:00Z', now)).toBe(true);
  expect(canRemind(100, '2024-03-05T11:00:00Z', now)).toBe(false);
  // An unreadable time of the last reminder blocks a new one, whereas null means there was none.
  expect(canRemind(100, '?', now)).toBe(false);
  expect([canRemind(0, null, now), canRemind(-100, null, now)]).toEqual([false, false]);
});

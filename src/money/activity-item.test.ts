/*
 * Checks how saved expenses, queued expenses, feed rows and ledger lines become the row
 * descriptions that a list draws, down to the words for a screen reader. Shared samples are spread
 * and overridden from case to case, so an expectation shows what the changed fields do. The clock
 * stands still for the whole run, because a row's date leaves out the year when it is the current
 * one. The later tests call the helpers for dates, chips, names and separators directly, with the
 * blank and odd inputs that the row builders rely on them to handle.
 */
import {
  type ActivityRow,
  activityFeedItem,
  type ExpenseItemContext,
  expenseItem,
  ledgerItem,
  pendingExpenseItem,
  separatorAfter,
} from './activity-item';
import { faceInitials, initialsOf, personInSentence, personLabel, youNamer } from './person-labels';
import type { DirectLedgerRow } from './records';
import { metaA11yLabel, rowDate, spokenDescription } from './row-text';
import { firstIou } from './testing';

// Months count from zero, so this is 1 June 2024: '2024-03-05' reads '5 Mar', while '2023-12-31'
// keeps its year. On a real clock these texts would change with the year.
beforeAll(() => {
  jest.useFakeTimers({ now: new Date(2024, 5, 1) });
});
afterAll(() => {
  jest.useRealTimers();
});

/**
 * The full name is padded for 'ana' and blank for anybody else, so both the trimming ('Ana Lopez')
 * and the fallback to nameOf ('Mo') are exercised.
 */
const context: ExpenseItemContext = {
  currency: 'AUD',
  me: 'me',
  nameOf: (id) => (id === 'me' ? 'Mo' : 'Ana'),
  fullNameOf: (id) => (id === 'ana' ? ' Ana Lopez ' : ' '),
  photoOf: () => undefined,
  // For 'me' this gives false, and the avatar must then lack the key: toEqual would not accept
  // placeholder: false.
  placeholderOf: (id) => id === 'ana',
};
/**
 * A saved amount is in dollars, so 84.2 has to arrive in the row as 8420 cents.
 */
const expense = {
  id: 'e1',
  paid_by: 'me',
  amount: 84.2,
  expense_date: '2024-03-05',
  description: 'weekly shop',
  vendor: 'woolworths',
  category: 'groceries',
  split_mode: 'equal' as const,
  settlement_id: null,
};

test('a saved expense becomes a row', () => {
  expect(expenseItem(expense, context)).toEqual({
    key: 'e1',
    style: 'expense',
    badge: { icon: 'cart-outline', label: 'Groceries' },
    avatar: { id: 'me', name: 'Mo', photoUrl: null },
    title: 'Woolworths',
    meta: [
      { label: 'Paid on', text: '5 Mar' },
      { label: 'Split', text: 'Equal' },
    ],
    a11yLabel: 'Woolworths, weekly shop, paid by You, 5 Mar, split equally, $84.20',
    amount: { cents: 8420, currency: 'AUD' },
    dimmed: false,
  });
  // With no vendor and a blank description, only the category is left to name the row, and the
  // settlement id is what dims it.
  const bare = {
    ...expense,
    vendor: null,
    description: ' ',
    paid_by: 'ana',
    settlement_id: 's',
    category: 'fuel',
  };
  expect(expenseItem(bare, { ...context, groupType: 'trip' })).toMatchObject({
    title: 'Fuel',
    avatar: { name: 'Ana Lopez', placeholder: true },
    a11yLabel: 'Fuel, paid by Ana, 5 Mar, split equally, $84.20',
    dimmed: true,
  });
  // The same category without a group type: 'fuel' is known on a trip but falls back to 'Other'
  // here.
  expect(expenseItem(bare, context).badge.label).toBe('Other');
});

test('an expense that waits to be sent says why', () => {
  // Queued amounts are already in cents, so 310 is spoken as $3.10. The payload names no currency
  // and takes the context's.
  const payload = { description: 'Milk', expenseDate: '2023-12-31', payerId: 'ana', amountCents: 310 };
  // A lastError of blanks counts as no error, so the row keeps its date and plain status.
  expect(pendingExpenseItem({ id: 'q', lastError: ' ', payload }, context)).toMatchObject({
    key: 'pending:q',
    badge: { icon: 'cloud-upload-outline', label: 'Not sent yet' },
    meta: [
      { label: 'Paid on', text: '31 Dec 2023' },
      { label: 'Status', text: 'Not sent yet' },
    ],
    a11yLabel: 'Milk, paid by Ana, 31 Dec 2023, Not sent yet, $3.10',
    amount: { cents: 310, tone: 'muted' },
    dimmed: true,
  });
  const onItsWay = pendingExpenseItem({ id: 'q', isBeingSent: true, payload }, context);
  expect(onItsWay.meta[1]).toEqual({ label: 'Status', text: 'Being sent' });
  // A real error replaces both chips, the date included, and is trimmed before it is shown.
  const failed = pendingExpenseItem({ id: 'q', lastError: 'no right ', payload }, context);
  expect(failed.meta).toEqual([{ label: 'Not saved', text: 'Couldn’t save: no right' }]);
});

const feedRow: ActivityRow = {
  id: 'house:e1',
  kind: 'house',
  title: 'weekly shop',
  subtitle: 'Home',
  cents: 8420,
  shareCents: 0,
  currency: 'AUD',
  date: '2024-03-05',
  createdAt: '',
  href: '',
  category: 'groceries',
  vendor: 'coles',
  splitMode: 'custom',
  payer: { id: 'ana', name: 'Ana Lopez', label: 'Ana', photoUrl: 'own.jpg', placeholder: false },
  settled: true,
  separator: 'hairline',
};

test('recent expenses draw like saved ones', () => {
  expect(activityFeedItem(feedRow)).toMatchObject({
    style: 'expense',
    title: 'Coles',
    avatar: { id: 'ana', photoUrl: 'own.jpg' },
    a11yLabel: 'Coles, weekly shop, paid by Ana, 5 Mar, split by receipt, $84.20',
    dimmed: true,
    separator: 'hairline',
  });
  // A photo from the lookup wins over the one that the row brought along.
  expect(activityFeedItem(feedRow, () => 'seat.jpg').avatar?.photoUrl).toBe('seat.jpg');
  // Without a payer both the face and the spoken 'paid by' go. The changed kind also changes the
  // categories, and 'groceries' is not one of a trip's.
  const unpaid = activityFeedItem({ ...feedRow, payer: null, kind: 'trip' });
  expect([unpaid.avatar, unpaid.badge.label]).toEqual([undefined, 'Other']);
  expect(unpaid.a11yLabel).toBe('Coles, weekly shop, 5 Mar, split by receipt, $84.20');
});

test('recent IOUs and splits draw as chips', () => {
  // The sample's share of 0 still earns a third chip; only null leaves it out, as the IOU below
  // shows.
  const split = activityFeedItem({ ...feedRow, kind: 'split', subtitle: 'With Ana', payer: null });
  expect(split.meta.map((meta) => meta.text)).toEqual(['With Ana', '5 Mar', 'Yours $0.00']);
  expect([split.style, split.a11yLabel, split.badge.label, split.title]).toEqual([
    undefined,
    undefined,
    'Split',
    'weekly shop',
  ]);
  const iou = activityFeedItem({ ...feedRow, kind: 'iou', shareCents: null, payer: null });
  expect([iou.meta.length, iou.badge]).toEqual([2, { icon: 'swap-horizontal-outline', label: 'IOU' }]);
});

// Each case gives the fields laid over the first IOU, then the badge, the chip texts in order, the
// tone and whether the row is dimmed. The two payments differ in the balance they leave: 0 is
// cleared and dimmed, -100 is neither.
test.each<[string, Partial<DirectLedgerRow>, string, string[], string, boolean]>([
  [
    'carried over',
    { source: 'carry' },
    'Carried over',
    ['When the ledger was unlinked', '5 Mar'],
    'positive',
    false,
  ],
  [
    'split',
    { split_id: 's', split_total: 30, split_ways: 3 },
    'Split',
    ['You paid $30.00', '5 Mar', '3 ways'],
    'positive',
    false,
  ],
  [
    'bare split',
    { split_id: 's', split_ways: 1, signed_cents: -5 },
    'Split',
    ['Ana paid', '5 Mar'],
    'negative',
    false,
  ],
  ['IOU', { signed_cents: 0 }, 'IOU', ['You lent Ana', '5 Mar'], 'muted', false],
  [
    'payment of all',
    { kind: 'they_paid', signed_cents: -500, balance_after_cents: 0, method: 'cash' },
    'Payment',
    ['Cash', '5 Mar', 'Cleared'],
    'negative',
    true,
  ],
  [
    'overpayment',
    { kind: 'they_paid', signed_cents: -500, balance_after_cents: -100 },
    'Payment',
    ['Payment', '5 Mar'],
    'negative',
    false,
  ],
])('ledger row: %s', (_, fields, badge, meta, tone, dimmed) => {
  const item = ledgerItem({ ...firstIou, ...fields }, { friend: 'Ana', title: 'Title' });
  expect(item).toMatchObject({
    badge: { label: badge },
    title: 'Title',
    amount: { currency: 'AUD', signed: true, tone },
    dimmed,
  });
  expect(item.meta.map(({ text }) => text)).toEqual(meta);
});

test('a date shows its year when it is not this one', () => {
  // The second argument stands in for today, so the same day is read from two different years.
  const inYear = (year: number) => rowDate('2024-03-05', new Date(year, 0, 1));
  // A month of 13 has no name, and the number itself is shown rather than an error thrown.
  expect([inYear(2024), inYear(2025), rowDate('2024-13-05')]).toEqual(['5 Mar', '5 Mar 2024', '5 13']);
});

// A description is spoken only where it adds to the title: not when it equals the vendor in
// another case, nor without a vendor, when it is the title itself.
test.each([
  ['weekly shop', 'woolworths', 'weekly shop'],
  ['coles', 'Coles', null],
  ['woolworths', 'WOOLWORTHS', null],
  ['shop', null, null],
  [' ', 'Coles', null],
])('the description "%s" beside the vendor %p speaks %p', (description, vendor, said) => {
  expect(spokenDescription(description, vendor)).toBe(said);
});

test('chips are not led by a label that they begin with', () => {
  expect(metaA11yLabel({ label: 'On', text: '5 Mar' })).toBe('On 5 Mar');
  expect(metaA11yLabel({ label: 'With', text: 'with Ana' })).toBe('with Ana');
  expect(metaA11yLabel({ label: ' ', text: 'Ana' })).toBe('Ana');
});

test('people are called You, you, or by their name and initials', () => {
  const nameOf = () => 'Ana';
  expect([
    personLabel('me', 'me', nameOf),
    personInSentence('me', 'me', nameOf),
    youNamer('me', nameOf)('x'),
  ]).toEqual(['You', 'you', 'Ana']);
  // Two empty ids are equal, yet they must not make a stranger 'You'.
  expect(personLabel('', '', nameOf)).toBe('Ana');
  // Initials come from the first and last word, so 'maria' is skipped. A blank name gives a face
  // '?' but gives initialsOf an empty string.
  expect([
    faceInitials('ana maria lopez'),
    faceInitials('élise b', 1),
    faceInitials(' '),
    initialsOf(' '),
  ]).toEqual(['AL', 'É', '?', '']);
});

test('a dotted line begins another group', () => {
  expect([separatorAfter(null, 'a'), separatorAfter('a', 'a'), separatorAfter('a', 'b')]).toEqual([
    null,
    'hairline',
    'dotted',
  ]);
});

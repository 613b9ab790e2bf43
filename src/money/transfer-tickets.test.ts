/*
 * Checks how payments of a settle-up turn into tickets, their order and their totals, and how
 * marks change them before a write has gone through. It also covers part payments, typed amounts,
 * time labels and refusal texts. The ticket tests build their rows with one helper, in which "me"
 * pays "ana" 30, and override just the fields that matter to the case.
 */
import { parseCents, partSplit, quickPicks, validPart } from './part-payments';
import type { SettlementTransferRecord } from './records';
import { unpaidTransfer } from './testing';
import { transferRefusal } from './transfer-refusal';
import { getTotal, myTickets, payTotal, toTicket, withStatusMarks } from './transfer-tickets';
import { whenLabel } from './when-label';

/**
 * The given fields are spread last, so they win over the defaults.
 */
const transfer = (fields: Partial<SettlementTransferRecord> = {}): SettlementTransferRecord => ({
  ...unpaidTransfer,
  from_user: 'me',
  to_user: 'ana',
  amount: 30,
  ...fields,
});

test('a complaint counts only while the payment is pending', () => {
  const at = '2024-03-05T00:00:00Z';
  expect(toTicket(transfer({ flagged_at: at }), 'get')).toMatchObject({ flagged: true, other: 'me' });
  // The row keeps its flagged_at; the status alone makes the ticket drop the complaint.
  expect(toTicket(transfer({ flagged_at: at, status: 'paid' }), 'get').flagged).toBe(false);
});

test('the viewer’s own payments come first, then those that the viewer may tidy up', () => {
  const tickets = myTickets(
    [
      transfer({ id: 'far', from_user: 'bo', to_user: 'cy', amount: 99 }),
      transfer({ id: 'iou', from_user: 'bo', to_user: 'cy', status: 'iou' }),
      transfer({ id: 'forbidden', from_user: 'bo', to_user: 'dee' }),
      transfer({ id: 'small', amount: 5 }),
      transfer({ id: 'gets', from_user: 'bo', to_user: 'me' }),
    ],
    'me',
    (row) => row.to_user !== 'dee',
  );
  // "far" is the largest at 99 but comes last, being between two others. "iou" is dropped because
  // an IOU between others gets no role, and "forbidden" because the callback turns it down.
  expect(tickets.map((ticket) => `${ticket.transfer.id} ${ticket.role} ${ticket.other}`)).toEqual([
    'gets get bo',
    'small pay ana',
    'far tidy bo',
  ]);
});

// Nothing is due only with at least one IOU and nothing pending. One pending payment brings back
// the full sum, IOU included: 3000 + 3000 = 6000.
test.each([
  [[], { kind: 'total', cents: 0 }],
  [['iou'], { kind: 'nothing-due' }],
  [['iou', 'paid'], { kind: 'nothing-due' }],
  [['iou', 'pending'], { kind: 'total', cents: 6000 }],
  [['paid'], { kind: 'total', cents: 3000 }],
] as const)('to pay with payments %p: %p', (states, total) => {
  expect(payTotal(states.map((status) => toTicket(transfer({ status }), 'pay')))).toEqual(total);
});

test('all is in once every payment has been received', () => {
  const gets = (...states: SettlementTransferRecord['status'][]) =>
    getTotal(states.map((status) => toTicket(transfer({ status }), 'get')));
  expect(gets('received', 'received')).toEqual({ kind: 'all-in' });
  expect(gets('received', 'paid')).toEqual({ kind: 'total', cents: 6000 });
  // With no payments every() would be true, so the length check is what keeps an empty list from
  // reading as all in.
  expect(gets()).toEqual({ kind: 'total', cents: 0 });
});

// A pick equal to the whole is not offered, so 5000 cents left gives no $50.
test.each([
  [12000, ['$50 5000', '$100 10000', 'Half 6000']],
  [5000, ['Half 2500']],
  [1, []],
])('parts of %d cents: %p', (left, picks) => {
  expect(quickPicks(left, 'AUD').map((pick) => `${pick.label} ${pick.cents}`)).toEqual(picks);
});

test('a part is whole cents, more than nothing and less than all', () => {
  expect([0, 1, 99, 100, 1.5, null].map((cents) => validPart(cents, 100))).toEqual([
    false,
    true,
    true,
    false,
    false,
    false,
  ]);
  expect(partSplit(30, 100)).toEqual({ nowCents: 30, iouCents: 70 });
});

// A third decimal is rejected, not rounded.
test.each([
  ['$1,000', 100_000],
  ['$10.5', 1050],
  [' 12 ', 1200],
  ['.5', 50],
  ['12.', 1200],
  ['1.234', null],
  ['-5', null],
  ['five', null],
  ['', null],
  ['.', null],
])('"%s" typed is %p cents', (text, cents) => {
  expect(parseCents(text)).toBe(cents);
});

test('moments read as today or by their day', () => {
  // Built from local parts (month 2 is March) and read back in local time, so the labels hold in
  // any time zone.
  const now = new Date(2024, 2, 6, 18);
  expect(whenLabel(new Date(2024, 2, 6, 15, 5).toISOString(), now)).toBe('today, 3:05');
  expect(whenLabel(new Date(2024, 2, 5, 0, 7).toISOString(), now)).toBe('5 Mar, 12:07');
  expect([whenLabel(null, now), whenLabel('soon', now)]).toEqual(['', '']);
});

test('marks show the outcome of writes under way', () => {
  const flagged = transfer({ id: 'a', flagged_at: 'x', flagged_by: 'ana', refused_at: 'x' });
  const paid = transfer({ id: 'b', status: 'paid', paid_at: 'earlier', paid_by: 'me' });
  const other = transfer({ id: 'c' });
  const settlement = { settlement_transfers: [flagged, paid, other] };
  const after = (marks: Record<string, string>) =>
    withStatusMarks(settlement, marks, 'now').settlement_transfers;
  // The received payment keeps "earlier" as paid_at, since the mark fills it in only when it is
  // null.
  expect(after({ a: 'paid', b: 'received' })).toEqual([
    { ...flagged, status: 'paid', paid_at: 'now', flagged_at: null, flagged_by: null, refused_at: null },
    { ...paid, status: 'received', received_at: 'now' },
    other,
  ]);
  expect(after({ b: 'unpaid' })?.[1]).toEqual({ ...paid, status: 'pending', paid_at: null, paid_by: null });
  expect(after({ b: 'missing' })?.[1]).toMatchObject({ status: 'pending', flagged_at: 'now' });
  // toBe asks for the very same object: a mark for an unknown id must not make a copy.
  expect(withStatusMarks(settlement, { z: 'paid' })).toBe(settlement);
});

test.each([
  [
    { code: 'WV011', message: 'only they can change it' },
    'You’ve sent a reminder today. Try again tomorrow.',
  ],
  [{ message: 'Only the person PAYING it can.' }, 'Only the two people in this payment can mark it.'],
  [
    { message: 'Only they can change it: only the person who marked it paid.' },
    'Only the person who marked it paid can undo it.',
  ],
  [{ code: 'WV004', message: "Somebody said it hasn't arrived." }, null],
  [null, null],
])('%p reads %p', (error, text) => {
  expect(transferRefusal(error)).toBe(text);
});

/*
 * Checks the settle-up rules as plain functions on records built in memory, without rendering a
 * screen. The builders at the top fill in defaults, so each test spells out only the fields that
 * its case turns on. The same few people, ada, ben, cleo and dan, change roles from test to test.
 * Many expectations are whole sentences, so a change of wording in a rule has to be made here too.
 */
import type { GroupBalances } from '@/core/groups/balances';
import { transferStatusError } from '@/core/payments/transfer-status-error';
import type { ExpenseRecord, SettlementRecord, SettlementTransferRecord } from '@/core/records';
import { youNamer } from '@/money/person-labels';
import { unpaidTransfer } from '@/money/testing';
import { type TicketRole, toTicket } from '@/money/transfer-tickets';
import { entriesCents, entriesIn } from './entries/entries-store';
import type { HouseSettleData } from './house/house-data';
import { periodsOf } from './house/periods';
import { plannedPayments } from './map/planned-payments';
import { payeesOf, payIdProblem } from './payid/payid-rules';
import type { SettlePeople } from './people';
import { recordingNotes } from './record-payment/recording-notes';
import { lockInNotes } from './settlements/lock-in-notes';
import { shareCopyText } from './share/share-model';
import { objection } from './tickets/status-line';
import { perCategoryTotals, perPersonTotals, totalSpentCents } from './totals';
import { endableFrom, endCaption, stillToPay, tripStage, tripTitle } from './trip/trip-settle-rules';
import { alsoUnpaid, unpaidCard, unpaidGroups } from './unpaid/unpaid-model';

/**
 * By default Ben owes Ada $20.00 and has not paid. The id is shared as well, so tests that tell
 * payments apart have to set their own.
 */
const transfer = (fields: Partial<SettlementTransferRecord>) => ({ ...unpaidTransfer, ...fields });

/**
 * Fixed to house h1 and March 2026. Tests that need a second settle-up spread this one and replace
 * the id. The creation time matters to the test of periods locked in anew, which puts payments on
 * either side of it.
 */
const settlement = (...transfers: SettlementTransferRecord[]): SettlementRecord => ({
  id: 's1',
  house_id: 'h1',
  start_date: '2026-03-01',
  end_date: '2026-03-31',
  month: null,
  status: 'open',
  created_at: '2026-03-31T10:00:00Z',
  settlement_transfers: transfers,
});

/**
 * Each pair is what somebody paid and their balance, in cents; the share follows from them. [500,
 * -500] gives a share of 1000, so a negative balance means that the person still owes.
 */
const balances = (paid: Record<string, [paid: number, balance: number]>): GroupBalances =>
  new Map(
    Object.entries(paid).map(([user_id, [paid_cents, balance_cents]]) => [
      user_id,
      { user_id, paid_cents, balance_cents, share_cents: paid_cents - balance_cents },
    ]),
  );

const name = (userId: string) => userId.charAt(0).toUpperCase() + userId.slice(1);

test('an older settle-up that waits again does not move the open period’s first day', () => {
  // The later settle-up sits in the history while the March one is open again. Taking the first
  // day from the open one would give 1 April.
  const newer = { ...settlement(), id: 's2', start_date: '2026-04-01', end_date: '2026-04-30' };
  const data = { open: settlement(transfer({})), history: [newer], since: '2026-05-01', expenses: [] };
  const nothing = {
    countsById: new Map(),
    balances: new Map(),
    balancesById: new Map(),
    requests: 0,
    reopenable: null,
  };
  const [open, ...others] = periodsOf({ ...data, ...nothing } satisfies HouseSettleData, '2026-05-20');
  // The first day is the one in since, and both settle-ups follow as periods of their own.
  expect([open.start, others.map(({ key }) => key)]).toEqual(['2026-05-01', ['s1', 's2']]);
});

describe('the card of payments that wait', () => {
  const rules = {
    canTidy: ({ to_user }: SettlementTransferRecord) => to_user === 'gone',
    canNudge: () => true,
  };
  const payments = [
    transfer({ id: 'mine', from_user: 'ben', to_user: 'ada', amount: 6 }),
    transfer({ id: 'others', from_user: 'cleo', to_user: 'dan', amount: 30 }),
    transfer({ id: 'tidy', from_user: 'cleo', to_user: 'gone', amount: 8 }),
    transfer({ id: 'done', from_user: 'ben', to_user: 'dan', amount: 50, status: 'iou' }),
  ];

  test('counts what is left to pay, and offers what they can do', () => {
    const model = unpaidCard(settlement(...payments), 'ada', rules);
    // The payment of 50 is an IOU, so it is neither counted nor added up: 600 + 3000 + 800 makes
    // 4400 cents.
    expect(model).toMatchObject({ range: '1 – 31 Mar', count: '3 payments left', cents: 600 + 3000 + 800 });
    // Finished rows come first and the viewer's own payment last. The tidy row offers no nudge
    // although canNudge agrees to all, because Ada is not the one being paid there.
    expect(
      model.rows.map(({ id, word, action }) => [id, word, action && `${action.kind} ${action.nudge}`]),
    ).toEqual([
      ['done', 'Done', null],
      ['others', 'Waiting', null],
      ['tidy', 'Waiting', 'got-it false'],
      ['mine', 'Waiting', 'got-it true'],
    ]);
    // Seen by Ben, the last row is his own payment to Ada, and as its payer he gets 'paid' instead
    // of 'got-it'.
    expect(unpaidCard(settlement(...payments), 'ben', rules).rows.at(-1)!.action?.kind).toBe('paid');
  });

  test('is gone once nothing waits, but for what the viewer has just marked', () => {
    // The settle-up itself is still open here; only its payments are all marked paid.
    const paid = settlement(...payments.map((payment) => ({ ...payment, status: 'paid' as const })));
    const older = { ...settlement(...payments), id: 's0', status: 'closed' as const };
    const open = { ...settlement(...payments), id: 's2' };
    const trips = { ...settlement(...payments), id: 's3', house_id: 'a trip' };
    // Reduces each group to the id it shows and the ids it keeps behind it. 'h1' is the house
    // being viewed.
    const shown = (settlements: SettlementRecord[], ...marked: string[]) =>
      unpaidGroups(settlements, marked, 'h1').map((group) => [
        group.shown.id,
        group.others.map(({ id }) => id),
      ]);
    // Neither a settle-up without payments nor one with all of them paid needs a card.
    expect(shown([settlement(), paid])).toEqual([]);
    // The house comes before the trip although the trip was passed first. s0 is closed but still
    // has unpaid payments, so it stays among the others, while the fully paid s1 drops out.
    expect(shown([trips, older, open, paid])).toEqual([
      ['s2', ['s0']],
      ['s3', []],
    ]);
    // Having just been marked, s1 stays and is even the one shown, so the card does not vanish
    // under the viewer's finger.
    expect(shown([older, open, paid], 's1')).toEqual([['s1', ['s0', 's2']]]);
  });

  test('names the viewer’s payments of other settle-ups', () => {
    const other = (id: string, ...transfers: SettlementTransferRecord[]) => ({
      ...settlement(...transfers),
      id,
    });
    const mine = transfer({});
    const pays = transfer({ from_user: 'ada', to_user: 'dan' });
    // Cleo's payment to Dan does not involve Ada, and s2 has no payments at all. Both must leave
    // the line unchanged.
    const others = [other('s0', mine, pays, transfer({ from_user: 'cleo', to_user: 'dan' })), other('s2')];
    expect(alsoUnpaid(others, 'ada', 'AUD')).toEqual([
      {
        settlementId: 's0',
        line: '2 payments of yours left from 1 – 31 Mar · $20.00 to pay · $20.00 to come',
      },
    ]);
    // Each adds $20.00 that Ben owes Ada. That makes five payments and 20 + 60 = 80 dollars to
    // come, from four settle-ups, since the empty s2 is not counted. The id is still that of the
    // first.
    const many = ['s3', 's4', 's5'].map((id) => other(id, mine));
    expect(alsoUnpaid([...others, ...many], 'ada', 'AUD')).toEqual([
      {
        settlementId: 's0',
        line: '5 payments of yours left from 4 other settle-ups · $20.00 to pay · $80.00 to come',
      },
    ]);
  });
});

test('a ticket says what its receiver objected to', () => {
  const at = '2026-03-31T10:00:00Z';
  const line = (role: TicketRole, fields: Partial<SettlementTransferRecord>) => {
    // The transfer runs from Ben to Ada, so each role fixes who is looking; Cleo is the bystander
    // who tidies.
    const me = { pay: 'ben', get: 'ada', tidy: 'cleo' }[role];
    return objection(toTicket(transfer(fields), role), { me, label: youNamer(me, name) });
  };
  // Without flagged_by, the objection is put down to the receiver.
  expect(line('pay', { flagged_at: at })).toBe('Ada says not paid');
  expect(line('get', { flagged_at: at })).toBe('You said not paid');
  expect(line('tidy', { flagged_at: at })).toBe('Ada says not paid');
  // An admin speaks for somebody without an account.
  expect(line('pay', { flagged_at: at, flagged_by: 'cleo' })).toBe('Cleo says not paid');
  // Whoever flagged it reads “You”, even when they are not the receiver.
  expect(line('tidy', { flagged_at: at, flagged_by: 'cleo' })).toBe('You said not paid');
  expect(line('pay', { refused_at: at })).toBe('Ada said no to an IOU');
  expect(line('get', { refused_at: at })).toBe('You said no to an IOU');
  // Once the payment is received, an old flag is no longer mentioned.
  expect(line('get', { flagged_at: at, status: 'received' })).toBeNull();
});

// 'No.' is the caller's own text, which comes back for some codes and when there is no error
// object. WV0051 shows that a code has to match in full and not just begin like WV005.
test.each<[object | null, string]>([
  [null, 'No.'],
  [{ code: 'WV005' }, 'No.'],
  [{ code: 'WV008' }, 'That payment has moved on. Pull down to see where it is now.'],
  [{ code: '42501' }, 'No.'],
  [{ code: '23505' }, 'That didn’t save. Try again.'],
  [{ code: 'WV0051' }, 'That didn’t save. Try again.'],
  [
    { message: 'Network request failed', code: '' },
    'That may not have saved. Check your connection and try again.',
  ],
])('a payment that is not saved because of %j says: %s', (error, text) => {
  expect(transferStatusError(error, 'No.')).toBe(text);
});

test('totals of a period: people by what they paid, categories by what they cost', () => {
  // Ada and Ben tie at 1000. Ben is put in first but Ada comes out first, so the order does not
  // depend on insertion.
  const period = balances({ cleo: [500, -500], ben: [1000, 0], ada: [1000, 500] });
  expect(totalSpentCents(period)).toBe(2500);
  expect(perPersonTotals(period).map(({ userId }) => userId)).toEqual(['ada', 'ben', 'cleo']);
  // Fuel is no category of its own in a house, so it joins the two uncategorised amounts: 250 +
  // 250 + 10 = 510 cents, just enough to come before groceries.
  const spent = [
    { amount: 5, category: 'groceries' },
    { amount: 2.5, category: '' },
    { amount: 2.5, category: null },
    { amount: 0.1, category: 'fuel' },
  ];
  expect(perCategoryTotals(spent, 'house').map(({ category, cents }) => [category, cents])).toEqual([
    ['other', 510],
    ['groceries', 500],
  ]);
});

test('the expenses behind a total are the ones that it counts', () => {
  const expenses = [
    { id: '1', paid_by: 'ada', category: 'groceries', amount: 10.1 },
    { id: '2', paid_by: 'ben', category: null, amount: 0.2 },
    { id: '3', paid_by: 'ada', category: 'fuel', amount: 1 },
  ] as ExpenseRecord[];
  // Uses entriesIn's own parameter type, so the filters below stay in step with it.
  const cents = (filter: Parameters<typeof entriesIn>[1]) =>
    entriesCents(entriesIn(expenses, filter, 'house'));
  // 1010 + 20 + 100 cents. In floating point, 10.1 + 0.2 is not exact, so the sum has to be made
  // in cents.
  expect(cents({ kind: 'all' })).toBe(1130);
  expect(cents({ kind: 'payer', userId: 'ada' })).toBe(1110);
  // The missing category and the fuel, 20 + 100, grouped just as perCategoryTotals does it.
  expect(cents({ kind: 'category', key: 'other' })).toBe(120);
});

test('what was paid before a period was locked in anew is not asked for again', () => {
  // One hour before and one hour after the settle-up's creation at 10:00.
  const [before, after] = ['2026-03-31T09:00:00Z', '2026-03-31T11:00:00Z'];
  const paid = transfer({ id: 'before', status: 'paid', paid_at: before });
  const payments = [
    transfer({ id: 'open' }),
    transfer({ id: 'after', status: 'received', paid_at: after }),
    paid,
    transfer({ id: 'put off before', status: 'iou', iou_at: before }),
    transfer({ id: 'put off after', status: 'iou', iou_at: after }),
  ];
  // Payments that were paid or put off before the creation drop out. Those dealt with afterwards
  // belong to the plan, even if they are already received.
  expect(plannedPayments(settlement(), payments).map(({ id }) => id)).toEqual([
    'open',
    'after',
    'put off after',
  ]);
  // A list with nothing but an earlier payment comes back as it is, so the plan does not end up
  // empty.
  expect(plannedPayments(settlement(), [paid])).toEqual([paid]);
});

test('PayIDs: what may be saved, and whose are needed', () => {
  // null means no problem, and blank input counts as that. A tab inside is refused, yet line
  // breaks and non-breaking spaces at the ends are accepted. The limit lies between 100
  // characters, which pass, and 101, which do not.
  const problems = ['', ' \n', 'ab', 'a\tb', 'a'.repeat(100), 'a'.repeat(101), '\n0412 345 678\u00a0'];
  expect(problems.map(payIdProblem)).toEqual([
    null,
    null,
    'That’s too short for a PayID.',
    'Keep it on one line.',
    null,
    'Keep it under 100 characters.',
    null,
  ]);
  const paid = settlement(transfer({}), transfer({ to_user: 'cleo' }), transfer({ from_user: 'dan' }));
  // Ben pays Ada and Cleo; Dan's payment is not his. The missing settle-up is skipped, and the
  // repeated one adds no second entry.
  expect(payeesOf('ben', [null, paid, paid])).toEqual(['ada', 'cleo']);
});

test('a trip shows as paid up with its last payment, and names who still has to pay', () => {
  const paid = settlement(transfer({ status: 'paid' }));
  const stages = [null, settlement(), settlement(transfer({})), paid].map(tripStage);
  // In the order of the inputs: no settle-up, one without payments, one with an unpaid payment,
  // and one whose only payment is marked paid. The last needs no confirmation from the receiver.
  expect(stages).toEqual(['open', 'incoming', 'settled', 'closed']);

  const label = (userId: string) => (userId === 'cleo' ? 'You' : name(userId));
  const owing = balances({ ada: [900, 900], ben: [20, -400], cleo: [10, -300], dan: [0, -200] });
  const caption = endCaption(4, stillToPay(owing, label), true);
  // Ada's balance is positive, so she is not named. The viewer appears as “You” through the label
  // function.
  expect(caption).toContain('Still to pay in: Ben, You and Dan. You settle');
  expect(stillToPay(balances({ ada: [900, 0] }), label)).toBe('Everyone is square.');
  // A name that already ends in a full stop does not get a second one.
  expect(stillToPay(owing, () => 'Jack T.')).toMatch(/and Jack T\.$/);

  const expenses = [{ expense_date: '2026-03-09' }, { expense_date: '2026-03-07' }];
  // Without an end date the range runs from the earliest expense, wherever it is in the list, to
  // today.
  expect(tripTitle({}, null, expenses, '2026-03-12')).toBe('7 – 12 Mar');
  // The trip's end date takes precedence over today, and with no expenses a single day is left.
  expect(tripTitle({ end_date: '2026-03-10' }, null, [], '2026-03-12')).toBe('10 Mar');
});

test('anybody ends a trip a week after its last day, or a month after its latest expense', () => {
  // Built in local time, where month 2 is March, so that the first entry falls on 9 March in
  // whatever time zone the test runs, even though its ISO text may show another day.
  const logged = [new Date(2026, 2, 9, 23), new Date(2026, 2, 1)].map((at) => ({
    created_at: at.toISOString(),
  }));
  // The trip's own last day wins when there is one: 10 March plus seven days.
  expect(endableFrom({ end_date: '2026-03-10' }, logged)).toBe('2026-03-17');
  // Here the month is 30 days counted from the latest expense, 9 March. With neither a date nor an
  // expense there is nothing to count from, hence null below.
  expect(endableFrom({}, logged)).toBe('2026-04-08');
  expect(endableFrom({}, [])).toBeNull();
});

test('whoever locks a period in is told what stays open', () => {
  const open = settlement(transfer({ amount: 6 }), transfer({ status: 'paid' }));
  const paid = settlement(transfer({ status: 'paid' }));
  const facts = { settlements: [open, paid], requests: 2, currency: 'AUD', today: '2026-04-20' };
  // Only the $6.00 counts, as the other payment is marked paid. Each note ends in a line break.
  expect(lockInNotes(facts)).toBe(
    '$6.00 still unpaid from 1 – 31 Mar stays to be paid.\n2 requested changes still wait for an answer, and lapse.\n',
  );
  expect(lockInNotes({ ...facts, settlements: [paid], requests: 0 })).toBe('');
  // Four times $6.00. With several settle-ups their number takes the place of the date range.
  expect(lockInNotes({ ...facts, settlements: [open, open, open, open], requests: 0 })).toBe(
    '$24.00 still unpaid from 4 settle-ups stays to be paid.\n',
  );
});

test('recording a payment for somebody else says why that is possible', () => {
  // Cleo is looking, Ada has left the house and Dan has no account.
  const who = {
    me: 'cleo',
    name,
    member: (userId: string) => userId !== 'ada',
    placeholder: (userId: string) => userId === 'dan',
  };
  const facts = { transfer: transfer({}), money: '$20.00', othersOpen: 0, who, isAdmin: true, isTrip: false };
  // Cleo is an admin, but Ada having left is the reason given, since that is checked first. Ben is
  // told because he is the payer and not the viewer.
  expect(recordingNotes(facts)).toEqual([
    'Only record it once $20.00 is in Ada’s account.',
    'Ada has left the house, so anyone still here can record it for them.',
    'It shows as received for everyone, and Ben is told.',
    'It’s the last one, so the period can close.',
  ]);
  // Now the viewer is the payer, so nobody is said to be told. The first line is cut off because
  // it does not differ in kind.
  const own = { ...facts, othersOpen: 2, transfer: transfer({ from_user: 'cleo', to_user: 'dan' }) };
  expect(recordingNotes(own).slice(1)).toEqual([
    'Dan isn’t on Hovi, so you record it for them.',
    'It shows as received for everyone.',
    '2 other transfers are still open.',
  ]);
});

test('a settle-up that is shared later asks only for what is left', () => {
  const payments = [transfer({}), transfer({ from_user: 'cleo', amount: 5 })];
  const paid = { status: 'received' as const };
  // The balances put $60.00 as spent in every case, so only the payments change the text. The cast
  // leaves out the fields of SettlePeople that are not needed here.
  const text = (...transfers: SettlementTransferRecord[]) =>
    shareCopyText({
      isTrip: false,
      title: '1 – 31 Mar',
      balances: balances({ ada: [6000, 2500] }),
      transfers,
      who: { name, currency: 'AUD' } as SettlePeople,
    }).split('\n');
  const [first, second] = payments as [SettlementTransferRecord, SettlementTransferRecord];
  expect(text(first, second)).toEqual([
    'Who pays whom · House 1 – 31 Mar',
    'Ben → Ada $20.00',
    'Cleo → Ada $5.00',
    '$60.00 spent · 2 payments',
  ]);
  // A received payment leaves the list but still counts in the “1 of 2”.
  expect(text({ ...first, ...paid }, second)).toEqual([
    'Who pays whom · House 1 – 31 Mar',
    'Cleo → Ada $5.00',
    '$60.00 spent · 1 of 2 payments left',
  ]);
  // With all of them received, the heading turns to the past tense.
  expect(text({ ...first, ...paid }, { ...second, ...paid })[0]).toBe('Who paid whom · House 1 – 31 Mar');
  // What was only put off has not been paid.
  const later = { status: 'iou' as const };
  // Ben's IOU is neither listed nor counted, so only Cleo's payment appears as paid.
  expect(text({ ...first, ...later }, { ...second, ...paid })).toEqual([
    'Who paid whom · House 1 – 31 Mar',
    'Cleo → Ada $5.00',
    '$60.00 spent · 1 payment',
  ]);
  expect(text({ ...first, ...later })[0]).toBe('Who owes whom · House 1 – 31 Mar');
  // What one paid another in two parts is one payment, as in the picture.
  expect(text({ ...first, ...paid }, { ...first, ...paid, id: 't2', amount: 1 }).slice(1)).toEqual([
    'Ben → Ada $21.00',
    '$60.00 spent · 1 payment',
  ]);
});

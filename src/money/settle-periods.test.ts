import { blockedCaption, rangeLabel, settledSectionLabel } from './settle-labels';
import {
  closedOn,
  isSettled,
  openingPeriodKey,
  openPeriodStart,
  periodKind,
  periodStartAfter,
  pickerOrder,
  readyToClose,
  settleBlocked,
  settledSectionOpen,
  settleStage,
} from './settle-periods';

type Status = 'pending' | 'paid' | 'received' | 'iou';
const settlement = (status: 'open' | 'closed', ...transfers: Status[]) => ({
  status,
  created_at: new Date(2024, 2, 31, 23, 30).toISOString(),
  settlement_transfers: transfers.map((transfer) => ({ status: transfer })),
});

test.each([
  ['no settle-up', null, ['open', 'open', false, false, false]],
  ['nothing to pay', settlement('open'), ['incoming', 'settled', true, false, false]],
  ['nothing paid yet', settlement('open', 'pending', 'pending'), ['settled', 'settled', true, false, false]],
  ['one paid', settlement('open', 'pending', 'paid'), ['incoming', 'settled', true, false, false]],
  ['all paid', settlement('open', 'received', 'paid', 'iou'), ['incoming', 'settled', true, true, true]],
  ['closed', settlement('closed', 'received'), ['closed', 'closed', false, false, true]],
])('%s: stage, kind, blocks the next, ready to close, settled', (_, row, expected) => {
  const blocks = settleBlocked(row, '2024-04-13');
  expect([settleStage(row), periodKind(row), blocks, readyToClose(row), isSettled(row)]).toEqual(expected);
  expect(settleBlocked(row, '2024-04-14')).toBe(false);
});

test('the period that waits on payments is shown first', () => {
  expect(openingPeriodKey({ id: 's1', status: 'open' })).toBe('s1');
  expect(openingPeriodKey({ id: 's1', status: 'closed' })).toBe('open');
  expect(openingPeriodKey(null)).toBe('open');
});

test.each([
  ['2024-03-31', null, '2024-04-10', '2024-04-01'],
  ['2024-04-10', null, '2024-04-10', '2024-04-10'],
  [null, '2024-04-02', '2024-04-10', '2024-04-02'],
  [null, '2024-04-11', '2024-04-10', '2024-04-10'],
  [null, null, '2024-04-10', null],
])(
  'after a settle-up through %s, or since %s, on %s: the open period starts %s',
  (end, since, today, start) => {
    expect(openPeriodStart({ end_date: end }, since, today)).toBe(start);
    if (!since) expect(periodStartAfter(end, today)).toBe(start);
  },
);

test('a settle-up closed on the day of its last payment or IOU', () => {
  const march = (day: number) => new Date(2024, 2, day, 23, 30).toISOString();
  const paid = (day: number) => ({ paid_at: march(day), iou_at: null });
  const owed = (day: number) => ({ paid_at: null, iou_at: march(day) });
  const waiting = { paid_at: null, iou_at: null };
  const closed = (...settlement_transfers: { paid_at: string | null; iou_at: string | null }[]) =>
    closedOn({ end_date: '2024-02-29', settlement_transfers });
  expect(closed(paid(7), paid(3), waiting)).toBe('2024-03-07');
  expect(closed(paid(7), owed(9))).toBe('2024-03-09');
  expect(closed(waiting)).toBe('2024-02-29');
});

test('the picker lists open, waiting, then paid up, the latest first', () => {
  const period = (kind: 'open' | 'settled' | 'closed', end: string) => ({ kind, end });
  const sorted = pickerOrder([
    period('closed', '2024-01-31'),
    period('closed', '2024-02-29'),
    period('settled', '2024-03-31'),
    period('open', '2024-04-10'),
  ]);
  expect(sorted.map(({ end }) => end)).toEqual(['2024-04-10', '2024-03-31', '2024-02-29', '2024-01-31']);
});

test.each([
  ['2024-03-12', '2024-03-12', '12 Mar'],
  [null, '2024-03-12', '12 Mar'],
  ['2024-03-03', '2024-03-12', '3 – 12 Mar'],
  ['2024-02-28', '2024-03-03', '28 Feb – 3 Mar'],
  ['2023-03-05', '2024-03-12', '5 Mar – 12 Mar'],
])('%s to %s reads %s', (start, end, label) => {
  expect(rangeLabel(start, end)).toBe(label);
  expect(blockedCaption(label, '2024-04-14')).toBe(
    `You can settle this once ${label} is settled, and from 14 Apr in any case.`,
  );
});

test.each([
  ['closed', '2024-03-12', 5, '3 – 12 MAR · SETTLED · 5 EXPENSES'],
  ['open', '2024-03-12', 0, '3 – 12 MAR · WAITING ON PAYMENTS · 0 EXPENSES'],
  ['closed', null, 1, 'LAST SETTLED · 1 EXPENSE'],
  ['open', null, 1, 'WAITING ON PAYMENTS · 1 EXPENSE'],
] as const)('the head of a section: %s, %s, %d', (status, end, count, label) => {
  expect(settledSectionLabel({ status, start_date: '2024-03-03', end_date: end }, count)).toBe(label);
});

test.each([
  [{ shown: 0, choice: true, filtering: true, status: 'open' }, false],
  [{ shown: 2, choice: null, filtering: false, status: 'closed' }, false],
  [{ shown: 2, choice: null, filtering: true, status: 'closed' }, true],
  [{ shown: 2, choice: null, filtering: false, status: 'open' }, true],
  [{ shown: 2, choice: false, filtering: true, status: 'open' }, false],
] as const)('settled section %p unfolded: %p', (section, open) => {
  expect(settledSectionOpen(section)).toBe(open);
});

import type { DirectLedgerRow } from '@/money/records';
import { firstIou } from '@/money/testing';
import { bubbleWords, chatLines, clockTime, dayLabel } from './chat-lines';

const NOW = new Date(2026, 2, 18, 12);

const row = (fields: Partial<DirectLedgerRow>): DirectLedgerRow => ({
  ...firstIou,
  occurred_on: '2026-03-18',
  created_at: new Date(2026, 2, 18, 9).toISOString(),
  signed_cents: 500,
  balance_after_cents: 500,
  ...fields,
});

test('lines within an hour of each other share a stamp, and one that was dated back shows no time', () => {
  const at = (hour: number, minute: number, ms = 0) => ({
    created_at: new Date(2026, 2, 18, hour, minute, 0, ms).toISOString(),
  });
  const rows = [row(at(11, 0, 1)), row(at(10, 0)), row(at(9, 5)), row({ occurred_on: '2026-03-17' })];
  expect(chatLines(rows, NOW).map(({ stamp }) => stamp)).toEqual([
    'Today 11:00am',
    null,
    'Today 9:05am',
    'Yesterday',
  ]);
});

test.each([
  ['2026-03-16', 'Monday'],
  ['2026-03-12', 'Thursday'],
  ['2026-03-11', '11 Mar'],
  ['2026-03-20', '20 Mar'],
  ['2025-12-31', '31 Dec 2025'],
])('on a Wednesday, %s reads %j', (day, label) => expect(dayLabel(day, NOW)).toBe(label));

test.each([
  [0, 5, '12:05am'],
  [12, 30, '12:30pm'],
  [23, 59, '11:59pm'],
])('%i:%i is %s', (hour, minute, text) => expect(clockTime(new Date(2026, 0, 1, hour, minute))).toBe(text));

test.each<[string, Partial<DirectLedgerRow>, string, boolean]>([
  ['a loan by the user', { note: ' Taxi ' }, 'mine: Lent, Taxi', false],
  ['a loan by the friend', { kind: 'i_owe', signed_cents: -500 }, 'theirs: Lent you, IOU', true],
  [
    'a payment that clears all',
    { kind: 'they_paid', signed_cents: -500, balance_after_cents: 0, method: 'cash' },
    'theirs: Settled up, Cash',
    true,
  ],
  [
    'a part payment by the user',
    { kind: 'i_paid', signed_cents: 500, balance_after_cents: -100, note: '  ' },
    'mine: Paid back, Payment',
    false,
  ],
  [
    'a split that the friend paid',
    { kind: 'i_owe', signed_cents: -500, split_id: 's', split_ways: 3 },
    'theirs: you owe, Split 3 ways',
    false,
  ],
])('%s', (_, fields, text, plus) => {
  const words = bubbleWords(row(fields));
  expect(`${words.side}: ${words.verb}, ${words.detail}`).toBe(text);
  expect(words).toMatchObject({ cents: 500, plus });
});

/*
 * Checks the receipt's calculations without rendering anything: models, labels, codes, bars, edge
 * geometry, the place on the card and the timing of the feed. Small helpers build whole records
 * with defaults, and a test overrides just the fields it is about. Expected values are written out
 * as literals, so a change to the cap, the notch pitch or the step time fails here.
 */
import type { ExpenseRecord } from '@/core/records';
import { REST_LINE } from '@/money/friend-split';
import { edgePath, notchCentres } from './edge-path';
import { FEED_END, FEED_TICKS } from './feed-steps';
import { receiptBars } from './receipt-bars';
import { buildReceipt, buildSplitReceipt, receiptCode, receiptDateLine } from './receipt-model';
import { shareFit } from './share-fit';
import { splitLabelOf, splitReceiptLabel } from './split-labels';

/**
 * Three sharers at 2.5 make up the default expense's 7.5. Longer lists no longer add up, which
 * does no harm: `buildReceipt` takes the total from `amount`, not from the splits.
 */
const sharers = (...ids: string[]) => ids.map((user_id) => ({ expense_id: 'e', user_id, amount: 2.5 }));
const expense = (fields: Partial<ExpenseRecord> = {}): ExpenseRecord => ({
  id: '3f9a2c1e-0000-4000-8000-000000000000',
  house_id: 'house',
  paid_by: 'ana',
  created_by: 'ana',
  description: 'Pizza night',
  amount: 7.5,
  expense_date: '2025-01-05',
  category: null,
  split_mode: 'equal',
  settlement_id: null,
  created_at: '',
  expense_splits: sharers('ana', 'ben', 'cai'),
  ...fields,
});
/**
 * Upper case shows that a name went through `nameOf`, and sets it apart from the raw id and from
 * "You".
 */
const names = { groupType: 'house', nameOf: (id: string) => id.toUpperCase() } as const;

test('an expense prints as its viewer sees it, and goes out with everybody’s name', () => {
  expect(buildReceipt(expense(), { ...names, me: 'ana' })).toEqual({
    id: expense().id,
    heading: 'Expense receipt',
    dateLine: 'Sun 5 Jan 2025',
    title: 'Pizza night',
    subtitle: 'Other · Paid by you',
    amount: 7.5,
    splitLabel: 'Split equally · 3',
    lines: [
      { id: 'ana', name: 'You', amount: 2.5 },
      { id: 'ben', name: 'BEN', amount: 2.5 },
      { id: 'cai', name: 'CAI', amount: 2.5 },
    ],
    more: 0,
    code: 'HVI · 3F9 · 0501',
  });
  // One more than the cap of six, so exactly one person is left off.
  const seven = expense({ expense_splits: sharers('ana', 'b', 'c', 'd', 'e', 'f', 'g') });
  const shared = buildReceipt(seven, { ...names, groupType: 'trip', capped: true });
  // On a trip an expense without a category prints the payer alone, whereas the house expense
  // above falls back to "Other".
  expect(shared).toMatchObject({ subtitle: 'Paid by ANA', more: 1 });
  expect(shared.lines.map(({ name }) => name)).toEqual(['ANA', 'B', 'C', 'D', 'E', 'F']);
});

test('the time shows only when it belongs to the day', () => {
  // `Math.sign` gives 5 minutes at hour 18 and none at hour 0, so the same helper makes 18:05 and
  // exact midnight. Midnight is expected to print as a day without a time.
  const at = (day: number, hour: number) => new Date(2025, 0, day, hour, 5 * Math.sign(hour)).toISOString();
  expect(receiptDateLine('2025-01-05', at(5, 18))).toBe('Sun 5 Jan 2025 · 6:05 pm');
  expect(receiptDateLine('2025-01-05', at(5, 0))).toBe('Sun 5 Jan 2025');
  expect(receiptDateLine('2025-01-05', at(6, 18))).toBe('Sun 5 Jan 2025');
});

// The split mode alone doesn't decide the label: custom without items reads as equal, and shares
// without weights as exact amounts. In the last row 1 + 1 + 0.5 makes 2.5; dan has a weight but no
// split, and his 4 stays out.
test.each<[Partial<ExpenseRecord>, string]>([
  [{ split_mode: 'custom', expense_items: [{ name: 'Milk' }] }, 'By item · 1 item'],
  [{ split_mode: 'custom' }, 'Split equally · 3'],
  [{ split_mode: 'prorated', service_period_start: '2025-06-01' }, 'By days'],
  [
    { split_mode: 'prorated', service_period_start: '2025-06-01', service_period_end: '2025-06-30' },
    'By days · 1 Jun – 30 Jun',
  ],
  [{ split_mode: 'shares' }, 'Exact amounts'],
  [{ split_mode: 'shares', split_weights: { ana: 1, ben: 1, cai: 0.5, dan: 4 } }, 'Shares · 2.5'],
])('%j is labelled %s', (fields, label) => expect(splitLabelOf(expense(fields))).toBe(label));

describe('a friend split', () => {
  // "You" has neither a friend id nor a user id, so its line would fall back to the id "me".
  const share = (name: string, cents: number, fields = {}) => ({
    name,
    cents,
    friendId: name === 'You' ? null : name,
    userId: null,
    avatarUrl: null,
    paid: false,
    weight: null,
    ...fields,
  });
  const item = (name: string) => ({
    name,
    cents: 1,
    owners: [],
    units: null,
    quantity: null,
    unitPrice: null,
    unit: null,
  });
  const split = { id: 'sample-split', description: 'Dinner', spent_on: '2026-10-12' };

  it('lists whoever owes, and the payer only with a share', () => {
    // The payer's zero share is dropped, while Cai's zero stays because he didn't pay. The label
    // still counts one, as only Ben has an amount.
    const shares = [share('You', 0, { paid: true }), share('Ben', 500), share('Cai', 0)];
    const receipt = buildSplitReceipt(split, { totalCents: 500, mode: 'equal', shares, items: [] });
    expect(receipt).toMatchObject({
      heading: 'Split receipt',
      subtitle: 'Paid by you',
      amount: 5,
      splitLabel: 'Split equally · 1',
      code: 'HVI · SAM · 1210',
    });
    expect(receipt.lines).toEqual([
      { id: 'Ben', name: 'Ben', amount: 5 },
      { id: 'Cai', name: 'Cai', amount: 0 },
    ]);
  });

  it('doesn’t count the rest of the bill as an item', () => {
    const shares = [share('You', 1), share('Ben', 1)];
    const label = (...items: string[]) =>
      splitReceiptLabel({ mode: 'itemised', shares, items: items.map(item) });
    expect(label('Wine', REST_LINE)).toBe('By item · 1 item');
    // With the rest line alone there is no real item left, so the bill reads as split equally.
    expect(label(REST_LINE)).toBe('Split equally · 2');
  });
});

test('codes and bars belong to the receipt', () => {
  expect(receiptCode('a-', '2026-10-12')).toBe('HVI · A · 1210');
  // Without dashes the thirteenth character is 7, the version, so the code takes the last three
  // letters. The first three would be the same for both ids.
  const madeOnThisDay = ['c4e', '5d0'].map((end) => `01a2a601-a376-71ad-a002-0f99cc241${end}`);
  expect(madeOnThisDay.map((id) => receiptCode(id, '2026-12-24'))).toEqual([
    'HVI · C4E · 2412',
    'HVI · 5D0 · 2412',
  ]);
  // Only "a" and "e" are hex digits here: 10 gives 2 and 1, 14 gives 3 and 2, between the fixed
  // bars at both ends.
  expect(receiptBars('sample-split')).toEqual([2, 1, 1, 1, 2, 1, 3, 2, 1, 1, 2]);
  // No hex digit at all falls back to a single 0, so there are still bars to draw.
  expect(receiptBars('xyz')).toEqual([2, 1, 1, 1, 1, 1, 1, 1, 2]);
  // 32 digits give 64 widths, and the ends add 7. The odd count makes the row end on a bar, not a
  // gap.
  expect(receiptBars(expense().id)).toHaveLength(71);
});

test('the paper’s edge and its place on the card', () => {
  expect([notchCentres(318).length, notchCentres(318)[0], notchCentres(318).at(-1)]).toEqual([13, 15, 303]);
  // Only one pitch of 24 fits into 30, and its notch sits in the middle.
  expect(notchCentres(30)).toEqual([15]);
  expect(edgePath(30, true)).toBe('M0 0H7A8 8 0 0 0 23 0H30V12H0Z');
  expect(edgePath(30, false)).toBe('M0 12H7A8 8 0 0 1 23 12H30V0H0Z');
  const scale = 260 / 318;
  const fit = shareFit(318, 600, 528, scale);
  // Scaling works around the centre, so the offset is half the difference in width: (260 - 318) /
  // 2 = -29.
  expect(fit).toMatchObject({ scale, left: -29 });
  expect(fit.top).toBeCloseTo(-54.72, 1);
  // Twice as tall as the room, so height sets the scale instead of width.
  expect(shareFit(318, 1056, 528, scale)).toMatchObject({ scale: 0.5, height: 528 });
  expect(shareFit(318, 0, 528, scale)).toMatchObject({ scale, height: 0, top: 0 });
});

test('ticks keep step with the paper', () => {
  // Ticks fall at the start of steps 3, 6, 9 and so on. Up to step 18 they are 138 ms apart; the
  // last gap is 222, as the slowing adds 84 over steps 18 to 20.
  expect(FEED_TICKS.map(Math.round)).toEqual([92, 230, 368, 506, 644, 782, 1004]);
  expect(Math.round(FEED_END)).toBe(1222);
});

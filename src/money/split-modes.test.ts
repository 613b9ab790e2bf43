/*
 * Runs computeSplitsCents once per table row and compares the whole result, so a person who should
 * get nothing must be absent from it. A row overrides only what differs from 1000 cents split
 * equally, paid by x.
 */
import { computeSplitsCents, type SplitRequest } from './split-modes';

const members = [
  { user_id: 'x', left_at: null },
  { user_id: 'gone', left_at: '2024-01-01T00:00:00Z' },
  { user_id: 'y', left_at: null },
];
const shares = (request: Partial<SplitRequest>) =>
  Object.fromEntries(
    computeSplitsCents({ amountCents: 1000, mode: 'equal', members, payerId: 'x', ...request }),
  );

/**
 * February 2024 has 29 days and x has no entry, so x counts 29 against y's 10: 1000 * 29 / 39 =
 * 743.59 and 256.41. The odd cent goes to x's larger fraction unless a rounding order names y
 * first.
 */
const february = { mode: 'prorated', month: '2024-02', presence: new Map([['y', 10]]) } as const;
/**
 * The line gives y 400 cents; the other 600 are shared, 300 each, or go to x alone when only x is
 * chosen.
 */
const lines = [{ price: 4, is_personal: true, personal_user_ids: ['y'] }];

test.each<[string, Partial<SplitRequest>, Record<string, number>]>([
  ['equal, without whoever left', {}, { x: 500, y: 500 }],
  ['equal, the rounding order decides', { amountCents: 1001, roundingOrder: ['y'] }, { x: 500, y: 501 }],
  ['days home', february, { x: 744, y: 256 }],
  ['days home by rounding order', { ...february, roundingOrder: ['y', 'x'] }, { x: 743, y: 257 }],
  ['days home, nobody away', { mode: 'prorated' }, { x: 500, y: 500 }],
  [
    'days home, nobody home',
    {
      mode: 'prorated',
      presence: new Map([
        ['x', 0],
        ['y', 0],
      ]),
    },
    { x: 500, y: 500 },
  ],
  ['days home of a known period', { ...february, periodDays: 30 }, { x: 750, y: 250 }],
  ['shares', { mode: 'shares', weights: { z: 3, y: 1, x: 0 } }, { z: 750, y: 250 }],
  ['shares of nobody', { mode: 'shares', weights: { x: 0 }, roundingOrder: ['x'] }, { x: 500, y: 500 }],
  [
    'shares drawn by lot',
    { mode: 'shares', weights: { x: 1, y: 1 }, amountCents: 1001, rng: () => 0 },
    { x: 501, y: 500 },
  ],
  ['some people', { mode: 'selected', selectedIds: ['y'] }, { y: 1000 }],
  ['some people, nobody chosen', { mode: 'selected', selectedIds: [] }, { x: 500, y: 500 }],
  ['by receipt', { mode: 'custom', items: lines }, { y: 700, x: 300 }],
  ['by receipt for chosen people', { mode: 'custom', items: lines, selectedIds: ['x'] }, { y: 400, x: 600 }],
  ['by receipt without lines', { mode: 'custom', items: [] }, { x: 500, y: 500 }],
])('%s', (_, request, expected) => {
  expect(shares(request)).toEqual(expected);
});

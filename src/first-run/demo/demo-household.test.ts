/*
 * Checks the sample household's derived sums, all in cents, against fixed numbers, and that the
 * shares of each expense add up to its price.
 */
import {
  chippedIn,
  daysHomeSplit,
  PERIOD,
  periodExpenses,
  periodTotal,
  periodTransfers,
  RECEIPT_PRINTED_TOTAL,
  receiptEqualShares,
  receiptItemShares,
  receiptTotal,
  slipToYou,
} from './demo-household';

// Scenes are drawn around these figures: a money rule that moved a cent would make the pictures wrong.
test('the household of the stories comes to the figures that its scenes show', () => {
  expect(receiptTotal()).toBe(RECEIPT_PRINTED_TOTAL);
  // 7431 over four is 1857 with 3 cents left, so three people pay a cent more and lunda doesn't.
  expect(receiptEqualShares()).toEqual({ you: 1858, tavi: 1858, kelu: 1858, lunda: 1857 });
  expect(receiptItemShares()).toEqual({ you: 1953, tavi: 1893, kelu: 2083, lunda: 1502 });
  expect(daysHomeSplit()).toEqual({
    shares: { you: 6626, tavi: 6626, kelu: 6626, lunda: 4322 },
    equal: { you: 6050, tavi: 6050, kelu: 6050, lunda: 6050 },
    lundaSaves: 1728,
  });
  expect(periodTotal()).toBe(85261);
  expect(chippedIn()).toEqual([
    { key: 'kelu', cents: 30180, pct: 100 },
    { key: 'you', cents: 25721, pct: 85 },
    { key: 'tavi', cents: 14985, pct: 50 },
    { key: 'lunda', cents: 14375, pct: 48 },
  ]);
  expect(periodTransfers()).toEqual([
    { from: 'lunda', to: 'kelu', cents: 6584 },
    { from: 'tavi', to: 'kelu', cents: 2056 },
    { from: 'tavi', to: 'you', cents: 4310 },
  ]);
  expect(slipToYou()).toEqual({ from: 'tavi', to: 'you', cents: 4310 });
});

test('every expense of the period is split to the cent', () => {
  // Stored amounts are not in cents, so each is turned into whole cents before adding; summing the
  // fractions first could let floating point errors into the total.
  const shares = periodExpenses().map(({ expense_splits }) =>
    expense_splits!.reduce((total, { amount }) => total + Math.round(amount * 100), 0),
  );
  expect(shares).toEqual(PERIOD.map(({ cents }) => cents));
});

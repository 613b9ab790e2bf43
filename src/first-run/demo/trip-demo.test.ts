/*
 * Pins the sample trip's cents from its expenses through the shares to the final payments, so a
 * changed amount, payer or sharer shows up here first.
 */
import {
  EXPENSES,
  thredboAllIn,
  thredboWhoWent,
  tripExpenses,
  tripShares,
  tripTotal,
  tripTransfers,
} from './trip-demo';

// Scenes, spoken texts and the trips' sample notifications are made around these figures.
test('the sample trip comes to the figures that its scenes show', () => {
  expect(tripTotal()).toBe(94700);
  expect(thredboAllIn()).toEqual({ you: 2400, tavi: 2400, kelu: 2400, lunda: 2400 });
  expect(thredboWhoWent()).toEqual({ you: 3200, tavi: 3200, kelu: 0, lunda: 3200 });
  expect(tripShares()).toEqual({ you: 24475, tavi: 24475, kelu: 21275, lunda: 24475 });
  // Kelu paid 64000 and shares 21275, so 42725 must come back: 15235 + 14875 + 12615.
  expect(tripTransfers()).toEqual([
    { from: 'lunda', to: 'kelu', cents: 15235 },
    { from: 'you', to: 'kelu', cents: 14875 },
    { from: 'tavi', to: 'kelu', cents: 12615 },
  ]);
  // Stored amounts are cents divided by 100, so each is rounded back to whole cents before adding.
  const shares = tripExpenses().map(({ expense_splits }) =>
    expense_splits!.reduce((sum, { amount }) => sum + Math.round(amount * 100), 0),
  );
  expect(shares).toEqual(EXPENSES.map(({ cents }) => cents));
});

/*
 * Checks the rounding between cents and currency units, the printed signs, the size limit and what
 * a price field accepts while someone types.
 */
import {
  amountTooLarge,
  currencySymbol,
  formatMoney,
  MAX_AMOUNT_CENTS,
  nextPriceText,
  toCents,
  toDollars,
} from './money';

test.each([
  [1.005, 100],
  [0.29, 29],
  [0.125, 13],
  [-0.125, -12],
  [-0.001, 0],
  [99_999_999.99, MAX_AMOUNT_CENTS],
])('%d units are %d cents', (amount, cents) => {
  expect(toCents(amount)).toBe(cents);
});

test.each([
  [1234.5, 12.35],
  [-1234.5, -12.34],
  [250, 2.5],
])('%d cents are %d units', (cents, amount) => {
  expect(toDollars(cents)).toBe(amount);
});

// The minus follows the amount before rounding, so -0.001 keeps it while -0 has none.
test.each([
  [0, undefined, '$0.00'],
  [-0, undefined, '$0.00'],
  [-0.001, undefined, '-$0.00'],
  [999.999, undefined, '$1,000.00'],
  [-1234.5, undefined, '-$1,234.50'],
  [12_345_678.9, 'CAD', '$12,345,678.90'],
  [12.5, 'GBP', '£12.50'],
  [5, 'JPY', '$5.00'],
  [-40, 'EUR', '-€40.00'],
  [15, 'NPR', 'रू15.00'],
  [1, 'constructor', '$1.00'],
])('%d in %s reads %s', (amount, currency, text) => {
  expect(formatMoney(amount, currency)).toBe(text);
});

test('a currency has its sign also where the platform cannot format numbers', () => {
  const format = Intl.NumberFormat;
  Object.assign(Intl, { NumberFormat: undefined });
  try {
    // A fresh copy of the module starts with an empty symbol cache, so no sign found earlier can
    // hide the fallback.
    jest.isolateModules(() => {
      const bare = require('./money') as typeof import('./money');
      expect(['GBP', 'JPY'].map(bare.currencySymbol)).toEqual(['£', 'JPY']);
    });
  } finally {
    Object.assign(Intl, { NumberFormat: format });
  }
});

test('a currency has a symbol even when its code is malformed', () => {
  expect(currencySymbol('AUD')).toBe('$');
  expect(currencySymbol('not a code')).toBe('not a code');
});

test.each([
  [MAX_AMOUNT_CENTS, false],
  [MAX_AMOUNT_CENTS + 1, true],
  [-5, false],
  [undefined, true],
  [Number.NaN, true],
])('amount of %p cents too large: %p', (cents, tooLarge) => {
  expect(amountTooLarge(cents)).toBe(tooLarge);
});

// "1,200" groups thousands and becomes 1200, but "0,500" cannot, as a group never starts with 0;
// read as 0.500 it has too many decimals, and the field stays as it was.
test.each([
  ['12', '12,5', '12.5'],
  ['12.55', '12.555', '12.55'],
  ['', '.', '.'],
  ['1', '1,2,', '1'],
  ['5', '', ''],
  ['5', '-5', '5'],
  ['5', '1 000', '5'],
  ['', '$45.50', '45.50'],
  ['', ' 45.50 ', '45.50'],
  ['', 'AUD 1,234.50', '1234.50'],
  ['', '1,234,567', '1234567'],
  ['1.20', '1,200', '1200'],
  ['0.50', '0,500', '0.50'],
  ['5', 'five', '5'],
])('a price field with "%s" where "%s" is typed holds "%s"', (current, typed, next) => {
  expect(nextPriceText(current, typed)).toBe(next);
});

test('a minus is for fields that take one, and stands in front', () => {
  expect(['-', '-2.5', '2-'].map((typed) => nextPriceText('', typed, true))).toEqual(['-', '-2.5', '']);
});

/*
 * Checks how written quantities become measures, how these are captioned, changed and fitted to
 * owners, and how printed item names are tidied. Tables feed cleanMeasure and formatItemName one
 * input per row, while the other tests call the helpers directly with small literals.
 */
import { formatItemName } from './item-name';
import {
  canSplitByUnit,
  cleanMeasure,
  countPrefix,
  fitUnits,
  measureCaption,
  NO_MEASURE,
  withQuantity,
} from './measures';

// Two times 500g is 2 × 0.5 = 1 kg, and 1.20 per 100g is 1.2 / 0.1 = 12 per kg. A fraction without
// a unit is taken for kilograms.
test.each([
  [
    { quantity: 2, unit: '500g' },
    { quantity: 1, unitPrice: null, unit: 'kg' },
  ],
  [
    { quantity: 250, unit: 'g', priceUnit: '100g', unitPrice: 1.2 },
    { quantity: 0.25, unitPrice: 12, unit: 'kg' },
  ],
  [{ quantity: 1.5 }, { quantity: 1.5, unitPrice: null, unit: 'kg' }],
  [
    { quantity: 3, unitPrice: 2.5 },
    { quantity: 3, unitPrice: 2.5, unit: null },
  ],
  [
    { quantity: 3, unit: 'EA' },
    { quantity: 3, unitPrice: null, unit: null },
  ],
  [
    { quantity: 750, unit: 'ml', unitPrice: -1 },
    { quantity: 0.75, unitPrice: null, unit: 'l' },
  ],
  [{ quantity: 10_000 }, NO_MEASURE],
  [{ quantity: Number.NaN }, NO_MEASURE],
  [{ quantity: 0 }, NO_MEASURE],
])('%j is measured', (written, measure) => {
  expect(cleanMeasure(written)).toEqual(measure);
});

test('a line tells its count and measure', () => {
  const pieces = { quantity: 4, unitPrice: null, unit: null };
  expect(countPrefix(pieces)).toBe('4× ');
  // No unit price is known, so the line's price is divided: 10 / 4 = 2.50.
  expect(measureCaption(pieces, 10, 'EUR')).toBe('€2.50 each');
  expect(measureCaption({ quantity: 1.234, unitPrice: 3, unit: 'kg' }, 3.7)).toBe('1.234 kg · $3.00/kg');
  expect(measureCaption({ quantity: 0.5, unitPrice: null, unit: 'kg' }, 3.7)).toBe('0.5 kg');
  expect(measureCaption({ quantity: 1, unitPrice: 2, unit: null }, 2)).toBeNull();
  // 2.5 is not whole, and 1 and 100 lie outside the range from 2 to 99.
  expect([1, 2, 2.5, 99, 100].map((quantity) => canSplitByUnit({ quantity, unit: null }))).toEqual([
    false,
    true,
    false,
    true,
    false,
  ]);
});

test('another count keeps the price of one piece', () => {
  const two = { quantity: 2, unitPrice: 3, unit: null };
  expect(withQuantity(two, 6, 5)).toEqual({ measure: { ...two, quantity: 5 }, price: 15 });
  expect(withQuantity(two, 6, 0)).toEqual({ measure: NO_MEASURE, price: 6 });
  // Seven pieces against five leave an excess of 2, which empties the last owner, who is then
  // dropped.
  expect(fitUnits(['a', 'b', 'c'], [3, 2, 2], 5)).toEqual({ owners: ['a', 'b'], units: [3, 2] });
  // The excess of 3 falls on the last owner alone: 4 - 3 = 1.
  expect(fitUnits(['a', 'b'], [4, 4], 5)).toEqual({ owners: ['a', 'b'], units: [4, 1] });
});

// A trailing PER KG or EACH goes while a size stays, but EACH alone is kept as the name.
test.each([
  ['CHKN BRST 500G PER KG', 'Chicken Breast 500g'],
  ['COCA-COLA 1.25LTR', 'Coca-Cola 1.25L'],
  ['500 G BEEF MINCE', '500g Beef Mince'],
  ['BBQ SAUCE', 'BBQ Sauce'],
  ['SALT AND VINEGAR CHIPS', 'Salt and Vinegar Chips'],
  ['THE BEST OF', 'The Best of'],
  ['EGGS 12PK', 'Eggs 12 pack'],
  ['RICE 2 KG', 'Rice 2kg'],
  ['A2 MILK 2L', 'A2 Milk 2L'],
  ['MILK 2L EACH 1 EACH', 'Milk 2L'],
  ['Bananas per kg', 'Bananas'],
  ['EACH', 'Each'],
  ['   ', ''],
])('%j reads %j', (printed, name) => {
  expect(formatItemName(printed)).toBe(name);
});

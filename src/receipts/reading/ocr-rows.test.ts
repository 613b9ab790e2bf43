/*
 * Checks how loose text boxes become rows, mostly through `parseOcrLines`, so that a price beside
 * the wrong name shows up as a wrong item. Boxes are laid out by row number, drawn as text tables,
 * or given with measured places. Prices are then moved down by part of a row, or the whole photo
 * is tilted, and the same items must come out. Most receipts here add up to their total. The
 * margin filter is also tested on its own.
 */
import type { OcrLine, ReceiptParse } from '../records';
import { dropMarginJunk } from './ocr-rows';
import { parseOcrLines } from './parse-ocr-lines';
import { photo } from './testing';

/**
 * Distance between rows as a share of the photo's height; with boxes 0.03 high, neighbouring rows
 * don't touch.
 */
const PITCH = 0.05;
/**
 * `row` may be a fraction, which is how prices get to stand between two names. Every character is
 * equally wide, so no box looks as if it had lost a dollar sign.
 */
const box = (text: string, left: number, row: number, width = text.length * 0.02): OcrLine => ({
  text,
  frame: { left, top: 0.1 + row * PITCH, width, height: 0.03 },
});

/** Names on the left and prices on the right, which stand so many rows lower. */
const receipt = (rows: readonly (readonly [string, string?])[], drift = 0): OcrLine[] =>
  rows.flatMap(([name, price], row) => [
    box(name, 0.1, row),
    ...(price ? [box(price, 0.75, row + drift)] : []),
  ]);

/**
 * Prices are numbers here, so 3.10 shows as "3.1".
 */
const linesOf = ({ items }: ReceiptParse) => items.map(({ name, price }) => `${name} ${price}`);

/**
 * The four prices add up to 18.22.
 */
const ROWS = [
  ['COLES'],
  ['PEARS', '3.42'],
  ['FULL CREAM MILK', '3.10'],
  ['SOURDOUGH LOAF', '5.50'],
  ['FREE RANGE EGGS', '6.20'],
  ['TOTAL', '18.22'],
] as const;

// At 0.9 the nearest name is the wrong one: 3.42 stands 0.9 rows below PEARS but only 0.1 above
// FULL CREAM MILK.
test.each([0, 0.35, -0.35, 0.9])('prices that stand %d rows lower find their names', (drift) => {
  const read = parseOcrLines(receipt(ROWS, drift));
  expect(linesOf(read)).toEqual([
    'PEARS 3.42',
    'FULL CREAM MILK 3.1',
    'SOURDOUGH LOAF 5.5',
    'FREE RANGE EGGS 6.2',
  ]);
  expect(read).toMatchObject({ merchant: 'Coles', total: 18.22, discrepancy: 0 });
});

// The balance, the tax and the savings have amounts but must not become items, and LEMONADE has
// none to give. AVOCADO takes 5.60 from the row below it: 14.00 + 3.00 + 5.60 + 4.50 = 27.10.
test.each([0, 0.3, -0.3])('prices that stand %d rows lower keep beside what is no product', (drift) => {
  const rows = [
    ['WOOLWORTHS'],
    ['Previous balance', '87.30'],
    ['MINCE', '14.00'],
    ['SNAKES', '3.00'],
    ['AVOCADO'],
    ['4 @ $1.40 EACH', '5.60'],
    ['LEMONADE'],
    ['CHIPS', '4.50'],
    ['TOTAL', '27.10'],
    ['EFT', '27.10'],
    ['GST INCLUDED', '0.68'],
    ['You saved', '2.00'],
    ['THANK YOU'],
  ] as const;
  const read = parseOcrLines(receipt(rows, drift));
  expect([read.total, ...linesOf(read)]).toEqual([27.1, 'MINCE 14', 'SNAKES 3', 'AVOCADO 5.6', 'CHIPS 4.5']);
});

test('long rows stay apart on a crooked photo of a short receipt, where their boxes overlap', () => {
  const rows =
    'WOOLWORTHS / ABN: 88 000 014 675 / 20/12/2026 / COFFEE 14.00 / MILK 8.00 / SUBTOTAL 22.00 / TOTAL 22.00 / EFT 72.00 / CASH OUT 50.00';
  // Rows are 0.028 apart but most boxes 0.075 high, so no gap counts as one between rows and the
  // pitch falls back to 0.075. Rows closer than 0.45 of that, 0.034, would be joined; only their
  // lying over each other in the same place keeps them apart.
  const lines = rows.split(' / ').map((text, row) => {
    const [left, width, height] = row < 3 ? [0.35, 0.35, 0.04] : [0.12, 0.73, 0.075];
    return { text, frame: { left, top: 0.36 + 0.028 * row - height / 2, width, height } };
  });
  const { items, total, cashOut } = parseOcrLines(lines);
  expect([total, cashOut, ...items.map(({ price }) => price)]).toEqual([22, 50, 14, 8]);
});

/** As many rows lower at the right edge of the photo as at the left one. */
const tilted = (lines: readonly OcrLine[], rows: number): OcrLine[] =>
  lines.map(({ text, frame = { left: 0, top: 0, width: 0, height: 0 } }) => ({
    text,
    frame: { ...frame, top: frame.top + rows * PITCH * (frame.left + frame.width / 2) },
  }));

// A box sinks in proportion to its centre. At 0.9, the 1.50 at 0.79 falls 0.585 rows further than
// ROLL at 0.14, which brings it nearer to TOTAL.
test.each([0.5, -0.5, 0.9, -0.9])('a photo that falls by %d rows to the right keeps its prices', (rows) => {
  const bakery = receipt([
    ['BAKERS DELIGHT'],
    ['17-Dec-2026 15:22'],
    ['BLOCK LOAF WHITE', '4.80'],
    ['SCROLL', '4.50'],
    ['HOT CROSS BUNS 6PK', '9.00'],
    ['ROLL', '1.50'],
    ['TOTAL', '19.80'],
    ['EFTPOS', '19.80'],
    ['GST', '0.00'],
  ]);
  const prices = (lines: readonly OcrLine[]) => linesOf(parseOcrLines(tilted(lines, rows)));
  const read = ['BLOCK LOAF WHITE 4.8', 'SCROLL 4.5', 'HOT CROSS BUNS 6PK 9', 'ROLL 1.5'];
  expect(prices(bakery)).toEqual(read);
  // Without its price SCROLL must disappear, not take that of a neighbour.
  expect(prices(bakery.filter(({ text }) => text !== '4.50'))).toEqual(
    read.filter((line) => !/SCROLL/.test(line)),
  );
});

test('on a short receipt most rows are no products', () => {
  const lines = receipt([
    ['PHARMACY'],
    ['ABN 98 765 432 109'],
    ['10/12/2026 13:50'],
    ['SHAMPOO', '$22.99'],
    ['SOAP', '$39.15'],
    ['TOTAL AUD', '$62.14'],
    ['Total includes GST', '$5.65'],
    ['Thank you'],
  ]);
  // The list must match in length too, so the tax of 5.65 can't slip in as a third item.
  expect(parseOcrLines(lines)).toMatchObject({ total: 62.14, items: [{ price: 22.99 }, { price: 39.15 }] });
});

// The lines now add up to 12.02, and the total must stay 18.22 all the same.
test.each([0, 0.3, -0.3])('where a price can’t be read, those %d rows lower keep their names', (drift) => {
  const lines = receipt(ROWS, drift).filter(({ text }) => text !== '6.20');
  const read = parseOcrLines(lines);
  expect([read.total, ...linesOf(read)]).toEqual([
    18.22,
    'PEARS 3.42',
    'FULL CREAM MILK 3.1',
    'SOURDOUGH LOAF 5.5',
  ]);
});

test('the heads of a table have lost no amount', () => {
  const bill = `
TRATTORIA ROMA
12 High St Preston
Item            Price      Total
Tiramisu                  32.26
Affogato                  15.77
House Red                 17.91
TOTAL                     65.94
Apple Pay                 65.94`;
  // Neither "Price" nor "Total" in the head may take 32.26 away from Tiramisu.
  expect(parseOcrLines(photo(bill)).items.map(({ name, price }) => [name, price])).toEqual([
    ['Tiramisu', 32.26],
    ['Affogato', 15.77],
    ['House Red', 17.91],
  ]);
});

test('counts and the prices of one stand in columns between a name and what they cost', () => {
  const table = `
LAVENDER       3  12.95  38.85
SOIL           2  14.50  29.00
TOTAL                    67.85`;
  // The price is the last column, not that of one: 3 x 12.95 = 38.85.
  expect(parseOcrLines(photo(table)).items).toMatchObject([
    { name: 'LAVENDER', price: 38.85, quantity: 3 },
    { name: 'SOIL', price: 29, quantity: 2 },
  ]);
});

test('dates behind what is due keep below their headings', () => {
  const bill = `
Total due   Due date      Bill issued
$78.20      27 Nov 2026   9 Nov 2026
Gas usage                     $51.90
Daily supply                  $26.30
Total                         $78.20`;
  // The date of issue counts, not the 27 November under "Due date".
  expect(parseOcrLines(photo(bill)).purchaseDate).toBe('2026-11-09');
});

/**
 * Each row of numbers holds a count or weight, the price of one and the cost: 0.642 x 3.99 = 2.56.
 */
const COLUMNS_BELOW = `
BOK CHOY
                          0.642   3.99    2.56
MUSHROOMS
                          3       1.30    3.90
RICE
                          1       13.50  13.50
TOTAL                                    19.96
EFTPOS                                   19.96`;

test.each([0, 0.5, -0.5])('columns below names stay together on a photo that falls by %d rows', (rows) => {
  expect(parseOcrLines(tilted(photo(COLUMNS_BELOW), rows)).items).toMatchObject([
    { name: 'BOK CHOY', price: 2.56, quantity: 0.642 },
    { name: 'MUSHROOMS', price: 3.9, quantity: 3 },
    { name: 'RICE', price: 13.5, quantity: 1 },
  ]);
});

// Without frames `measure` gives null, for an empty list too, so there are no places to build rows
// from. With no total there is no discrepancy either, hence `balanced`.
test('boxes without places are read in their order', () => {
  const lines = ['PEARS 3.42', 'TOTAL 3.42'].map((text) => ({ text }));
  expect(parseOcrLines(lines)).toMatchObject({ items: [{ name: 'PEARS' }], total: 3.42 });
  expect(parseOcrLines([])).toMatchObject({ items: [], total: null, balanced: true });
});

// The last total counts, and the tip becomes an item that leads up to it: 9.50 + 12.00 + 2.00 =
// 23.50.
test('names and prices that were read one after the other belong together', () => {
  const texts =
    'CAFE / TOAST / 9.50 / JUICE 2 @ 6.00 / 12.00 / TOTAL / 21.50 / TIP / 2.00 / TOTAL / 23.50'.split(' / ');
  const { total, items } = parseOcrLines(texts.map((text) => ({ text })));
  expect([total, ...items.map(({ price }) => price)]).toEqual([23.5, 9.5, 12, 2]);
});

// The total has no sign while the prices do, and all of them stand 0.35 rows below their names.
test('prices with a euro sign keep beside their names', () => {
  const lines = receipt(
    [
      ['LIDL'],
      ['BROT', '2,55 €'],
      ['MILCH', '7,09 €'],
      ['KAFFEE', '5,25 €'],
      ['SUMME', '14,89'],
      ['EC-Karte', '14,89'],
    ],
    0.35,
  );
  expect(parseOcrLines(lines).items).toMatchObject([{ price: 2.55 }, { price: 7.09 }, { price: 5.25 }]);
});

/**
 * Places are written in thousandths of the photo, and `placed` turns them into shares.
 */
type Place = readonly [text: string, left: number, top: number, width: number, height: number];
const placed = ([text, ...frame]: Place): OcrLine => {
  const [left = 0, top = 0, width = 0, height = 0] = frame.map((part) => part / 1000);
  return { text, frame: { left, top, width, height } };
};

// The centres of the prices lie just above those of their names, 306 against 309 and 321 against
// 325. The two items make 234.71, not 297.16, so the sum can't confirm the pairs.
test('on a bill with much space around its table, prices that stand a little higher stay in their row', () => {
  const lines = [
    ['What you owe now PLEASE PAY', 106, 269, 654, 27],
    ['$297.16', 648, 300, 135, 26],
    ['$198.44', 508, 301, 54, 10],
    ['Electricity usage', 106, 303, 103, 12],
    ['$36.27', 516, 316, 46, 10],
    ['Service to property', 105, 319, 118, 12],
    ['Solar feed-in 96 kWh -3.17CR by 10 Sep 2026', 105, 333, 659, 14],
    ['Total $297.16', 104, 364, 455, 15],
  ] as const;
  expect(linesOf(parseOcrLines(lines.map(placed)))).toEqual([
    'Electricity usage 198.44',
    'Service to property 36.27',
  ]);
});

// 170.28 has its centre at 465.5, between Sewerage at 458.5 and the dates at 473, so the name is
// only barely nearer. The balance of the last account must stay out: the three items alone make
// 313.54.
test('prices between their names and what is said below them stay with the names', () => {
  const lines = [
    ['Account number', 553, 205, 104, 9],
    ['Date issued', 553, 220, 76, 9],
    ['Next meter reading', 553, 235, 126, 9],
    ['Lot 2 SP 20418', 116, 246, 101, 9],
    ['Last account', 121, 324, 80, 9],
    ['$318.77', 520, 324, 56, 9],
    ['Water usage', 121, 376, 82, 9],
    ['$124.52', 520, 382, 56, 9],
    ['Water service', 121, 415, 89, 9],
    ['$18.74', 529, 422, 47, 9],
    ['Sewerage', 121, 454, 128, 9],
    ['$170.28', 520, 461, 56, 9],
    ['1 Oct - 31 Dec', 121, 469, 83, 8],
    ['$313.54', 512, 494, 64, 11],
  ] as const;
  expect(linesOf(parseOcrLines(lines.map(placed)))).toEqual([
    'Water usage 124.52',
    'Water service 18.74',
    'Sewerage 170.28',
  ]);
});

test('text beside the paper is dropped', () => {
  const lines = receipt(ROWS);
  // Ends at 0.05, left of the names, which begin at 0.1.
  const junk = box('NEWS', 0, 2, 0.05);
  expect(dropMarginJunk([...lines, junk])).toEqual(lines);
  // Seven boxes are fewer than the eight that show a margin, so nothing is dropped.
  expect(dropMarginJunk([...lines.slice(0, 6), junk])).toHaveLength(7);
});

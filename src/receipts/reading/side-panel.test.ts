import { parseOcrLines } from './parse-ocr-lines';
import { splitPanel } from './side-panel';
import { photo } from './testing';

const LEVEL = `
POWER CO                 Issued
7 Frampton Ave           22 September 2026
Gas usage       $142.18  Amount due
Daily supply     $63.70  $208.08
Bill fee          $2.20  Account
Total           $208.08  5518 204 776`;

const A_ROW_LOWER = `
POWER CO
7 Frampton Ave           Issued
Gas usage       $142.18  22 September 2026
Daily supply     $63.70  Amount due
Bill fee          $2.20  $208.08
Total           $208.08  Account
                         5518 204 776`;

/** Each row is one text. */
const readAcross = LEVEL.split('\n').flatMap((row, at) => {
  const frame = { left: 0, top: at / 20, width: row.length / 100, height: 0.03 };
  return row ? [{ text: row.replace(/ +/g, ' '), frame }] : [];
});

test.each([
  ['level with it', photo(LEVEL)],
  ['a row lower', photo(A_ROW_LOWER)],
  ['read across with it', [...readAcross, ...photo(`${'\n'.repeat(7)}${' '.repeat(25)}Call 133 466`)]],
])('a panel beside a table takes no part in its rows: %s', (_, lines) => {
  const { total, items, purchaseDate } = parseOcrLines(lines);
  expect([total, purchaseDate]).toEqual([208.08, '2026-09-22']);
  expect(items).toMatchObject([
    { name: 'Gas usage', price: 142.18 },
    { name: 'Daily supply', price: 63.7 },
    { name: 'Bill fee', price: 2.2 },
  ]);
});

test.each([
  [
    'the head of an order, whose prices stand below the names',
    `
Ordered             4 December 2026
Sold by             Threadhouse
Sent to             12 High Street
LAMP
$9.00
RUG
$4.00
Total               $13.00`,
  ],
  [
    'letters of taxes',
    `
PEARS          3.42  F
BREAD          5.50  F
MILK           3.10  F
TOTAL         12.02`,
  ],
])('no panel: %s', (_, drawing) => {
  expect(splitPanel(photo(drawing)).panel).toEqual([]);
});

test.each([
  [
    [180, 14, 95, 9],
    298,
    `
Kitchen tap     $180.00      GST Free
Tap washers      $14.00      GST Free
Call out         $95.00      GST Free
Sealant           $9.00      10%
Total                        $298.00`,
  ],
  [
    [198, 104.5],
    302.5,
    `
                                    Harbour Plumbing
                                    12 High Street
                                    12 December 2026
Kitchen tap     $180.00   $18.00    $198.00
Call out         $95.00    $9.50    $104.50
Total                               $302.50`,
  ],
])('what looks like a panel is none where the total stands below it: %j', (prices, total, invoice) => {
  const read = parseOcrLines(photo(invoice));
  expect([read.total, ...read.items.map(({ price }) => price)]).toEqual([total, ...prices]);
});

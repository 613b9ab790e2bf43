/**
 * Reads a receipt, in these steps:
 *
 * 1. `ocr-rows`: text boxes that stand side by side make a row.
 * 2. `classify-row`: what a row is, by its words (`row-words`), amount (`row-text`) and measure (`row-measures`).
 * 3. `join-rows`: a name and the price below it, and whatever else takes two rows to say.
 * 4. `read-bill`: the rows become lines and printed amounts; some change lines above them (`change-lines`).
 * 5. `resolve-total`: which printed amount is the total. `repair-lines`: what was misread, where the lines fit it then.
 *
 * What the lines come to judges each step: where it isn't the total, rows may be put together otherwise, be something else
 * (`likeliest-bill`) or have their amounts written in another way (`notations`).
 */
import type { OcrLine, ReceiptParse } from '../records';
import { classifyRow } from './classify-row';
import { isMeasure } from './join-rows';
import { normalizeRows } from './normalize-rows';
import { NOTATIONS, times } from './notations';
import { buildRows, driftHypotheses, dropMarginJunk, measure } from './ocr-rows';
import { withAmountsBelow } from './pair-amounts';
import { trailingAmount } from './row-text';

export { todayStr as localToday } from '@/money/dates';
export { isAdjustmentLine } from '../lines/receipt-line';
export { resolveMerchant } from './merchant';
export { coversItems, normalizeRows } from './normalize-rows';
export { extractPurchaseMoment } from './purchase-text';

/** Reads a receipt whose rows are whole. */
export const parseReceipt = (rows: readonly string[], printedCents?: number | null): ReceiptParse =>
  parseOcrLines(
    rows.map((text) => ({ text })),
    printedCents,
  );

/** Reads a receipt from loose text boxes. */
export function parseOcrLines(lines: readonly OcrLine[], printedCents?: number | null): ReceiptParse {
  const texts = lines.map(({ text }) => text);
  let best = parseBoxes(lines, printedCents);
  for (const { worth, rewriteFor, mustAddUp } of NOTATIONS) {
    if (isExplained(best)) break;
    const rewrite = rewriteFor(texts, best);
    if (!rewrite || texts.every((text) => rewrite(text) === text)) continue;
    const rewritten = lines.map((line) => ({ ...line, text: rewrite(line.text) }));
    const other = times(worth, parseBoxes(rewritten, printedCents && Math.round(printedCents / worth)));
    const tellsMore = best.items.length === 0 || (best.total === null && other.total !== null);
    if (mustAddUp ? isExplained(other) && other.items.length > 1 : isExplained(other) || tellsMore)
      best = other;
  }
  return best;
}

const isExplained = ({ total, balanced, items }: ReceiptParse): boolean =>
  total !== null && total > 0 && balanced && items.length > 0;

/** Rows as they may belong together, and by how many rows the prices then stand lower than their names. */
type Placement = { rows: readonly string[]; drift: number };

function parseBoxes(lines: readonly OcrLine[], printedCents?: number | null): ReceiptParse {
  const readings = placements(lines).map(({ rows, drift }) => {
    const parse = normalizeRows(rows, printedCents);
    // When all prices move by a row, they may come to the same; and few photos are taken that crooked.
    const isFar = Math.abs(drift) > 0.5 ? 1 : 0;
    if (isExplained(parse)) return { parse, doubts: [Math.abs(parse.discrepancy), isFar] };
    // While a price can't be read, the others come to less than the total.
    const mislaid = mislaidPrices(rows) + isFar + (parse.discrepancy < 0 ? 1 : 0);
    return { parse, doubts: [Number.POSITIVE_INFINITY, mislaid, Math.abs(drift)] };
  });
  return readings.reduce((best, other) => (isLess(other.doubts, best.doubts) ? other : best)).parse;
}

function placements(lines: readonly OcrLine[]): Placement[] {
  const kept = dropMarginJunk(lines);
  const measured = measure(kept);
  if (measured)
    return driftHypotheses(measured).map((drift) => ({
      rows: buildRows(measured, drift),
      drift: drift / measured.pitch,
    }));
  const rows = kept.map(({ text }) => text);
  return [
    { rows, drift: 0 },
    { rows: withAmountsBelow(rows), drift: 0 },
  ];
}

/** Compares the first numbers that differ. */
function isLess(numbers: readonly number[], others: readonly number[]): boolean {
  const at = numbers.findIndex((number, index) => number !== others[index]);
  return at >= 0 && (numbers[at] ?? 0) < (others[at] ?? 0);
}

/** The rows alone, put together in the likeliest way. */
export const joinLinesByRow = (lines: readonly OcrLine[]): readonly string[] =>
  placements(lines)[0]?.rows ?? [];

/** How many products lost their price, and how many prices stand beside no product. */
function mislaidPrices(rows: readonly string[]): number {
  const read = rows.map((row) => classifyRow(row));
  const end = read.findIndex(({ kind }) => kind === 'total' || kind === 'subtotal');
  const bill = end < 0 ? read : read.slice(0, end);
  const first = bill.findIndex(({ kind }) => kind === 'item');
  const products = first < 0 ? [] : bill.slice(first);
  const bare = products.filter(({ kind }, index) => {
    // "BANANAS" has its price on the next row: "0.752 kg @ $3.90/kg 2.93".
    const below = products[index + 1];
    return kind === 'bare' && !(isMeasure(below) && below.cents === below.impliedCents);
  });
  const alone = bill.filter(({ kind }, index) => kind === 'skip' && trailingAmount(rows[index] ?? ''));
  return bare.length + alone.length;
}

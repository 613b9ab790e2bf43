/**
 * Reads a receipt, in these steps:
 *
 * 1. `ocr-rows`: text boxes that stand side by side make a row; `pair-amounts` finds the names of prices that stand alone.
 *    Where a bill has a panel beside its table, `side-panel` takes it away first.
 * 2. `classify-row`: what a row is, by its words (`row-words`), amount (`row-text`) and measure (`row-measures`).
 * 3. `join-rows`: a name and the price below it, and whatever else takes two rows to say.
 * 4. `read-bill`: the rows become lines and sums. Some change a line (`change-lines`) or the whole bill (`bill-changes`),
 *    and some only look like lines (`false-lines`). `count-columns` tells how many there were from what they are called.
 * 5. `resolve-total`: which sum is the total, and what was rounded away (`rounding`).
 *
 * What the lines come to judges each step: where it isn't the total, boxes may be put together otherwise, rows may be
 * something else (`likeliest-bill`), and amounts misread (`misread-amounts`) or written in another way (`notations`).
 *
 * `merchant` and `letterhead` tell whose receipt it is, and `purchase-text` when something was bought.
 */
import type { OcrLine, ReceiptParse } from '../records';
import { letterheadIn } from './letterhead';
import { misfits } from './misfits';
import { normalizeRows } from './normalize-rows';
import { NOTATIONS, times } from './notations';
import { dropMarginJunk, measure, type Placement, placements } from './ocr-rows';
import { withAmountsBelow } from './pair-amounts';
import { splitPanel } from './side-panel';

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
  const hasUsualTotal = () => parseBoxes(lines).total !== null;
  for (const { worth, rewriteFor, mustAddUp } of NOTATIONS) {
    if (isExplained(best)) break;
    const rewrite = rewriteFor(texts, hasUsualTotal);
    if (!rewrite || texts.every((text) => rewrite(text) === text)) continue;
    const rewritten = lines.map((line) => ({ ...line, text: rewrite(line.text) }));
    const other = times(worth, parseBoxes(rewritten, printedCents && Math.round(printedCents / worth)));
    const tellsMore = best.items.length === 0 || (best.total === null && other.total !== null);
    if (mustAddUp ? isExplained(other) && other.items.length > 1 : isExplained(other) || tellsMore)
      best = other;
  }
  return best;
}

const isExplained = ({ total, balanced, itemsTotal }: ReceiptParse): boolean =>
  total !== null && total > 0 && balanced && itemsTotal > 0;

/** The way to put the boxes together that leaves the fewest doubts. */
function parseBoxes(lines: readonly OcrLine[], printedCents?: number | null): ReceiptParse {
  const readings = placementsOf(lines).map(({ rows, doubts, slope }) => {
    const parse = normalizeRows(rows, printedCents);
    // When all prices move by a row, they may come to the same.
    return { parse, slope, doubts: doubts + doubtsOf(parse) + misfits(rows) };
  });
  const { parse, slope } = readings.reduce((best, other) => (other.doubts < best.doubts ? other : best));
  return parse.merchantKnown ? parse : { ...parse, merchant: letterheadIn(lines, slope) ?? parse.merchant };
}

function doubtsOf(parse: ReceiptParse): number {
  if (isExplained(parse)) return Math.abs(parse.discrepancy);
  // While a price can't be read, the others come to less than the total.
  return parse.total === null || parse.discrepancy < 0 ? 4 : 3;
}

/** As many doubts as lines that don't add up: what looks like a panel is one, unless the total is missing without it. */
const WITHOUT_PANEL = 3;

function placementsOf(lines: readonly OcrLine[]): Placement[] {
  const kept = dropMarginJunk(lines);
  const { table, panel } = splitPanel(kept);
  const below = withAmountsBelow(panel);
  const found = [
    ...placementsIn(table).map((placement) => ({ ...placement, rows: [...placement.rows, ...below] })),
    ...(panel.length ? placementsIn(kept) : []).map((placement) => ({
      ...placement,
      doubts: placement.doubts + WITHOUT_PANEL,
    })),
  ];
  if (found.length) return found;
  const rows = kept.map(({ text }) => text);
  return [rows, withAmountsBelow(rows)].map((texts) => ({ rows: texts, doubts: 0, slope: 0 }));
}

function placementsIn(lines: readonly OcrLine[]): Placement[] {
  const measured = measure(lines);
  return measured ? placements(measured) : [];
}

/** The rows alone, put together in the likeliest way. */
export const joinLinesByRow = (lines: readonly OcrLine[]): readonly string[] =>
  placementsOf(lines)[0]?.rows ?? [];

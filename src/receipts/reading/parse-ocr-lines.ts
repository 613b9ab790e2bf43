import type { OcrLine, ReceiptParse } from '../records';
import { classifyRow } from './classify-row';
import { normalizeRows } from './normalize-rows';
import { buildRows, driftHypotheses, dropMarginJunk, measure } from './ocr-rows';

export { todayStr as localToday } from '@/money/dates';
export { isAdjustmentLine } from '../lines/receipt-line';
export { resolveMerchant } from './merchant';
export { coversItems, normalizeRows } from './normalize-rows';
export { extractPurchaseMoment } from './purchase-text';

/** Reads a receipt whose rows are whole. */
export const parseReceipt = (rows: readonly string[], printedCents?: number | null): ReceiptParse =>
  inAnyNotation(rows, withCents, (texts) => normalizeRows(texts, printedCents));

/** Reads a receipt from loose text boxes. */
export const parseOcrLines = (lines: readonly OcrLine[], printedCents?: number | null): ReceiptParse =>
  inAnyNotation(
    lines,
    (line) => {
      const text = withCents(line.text);
      return text === line.text ? line : { ...line, text };
    },
    (boxes) => parseBoxes(boxes, printedCents),
  );

/**
 * Stalls print "$14", and some tills "14.00 AUD" or "14,00 €". Offers and card slips are worded like that too, so such
 * amounts count only where the usual ones don't explain the receipt.
 */
function inAnyNotation<Row>(
  rows: readonly Row[],
  rewrite: (row: Row) => Row,
  parse: (rows: readonly Row[]) => ReceiptParse,
): ReceiptParse {
  const usual = parse(rows);
  const rewritten = rows.map(rewrite);
  if (isExplained(usual) || rewritten.every((row, index) => row === rows[index])) return usual;
  const other = parse(rewritten);
  const tellsMore = usual.items.length === 0 || (usual.total === null && other.total !== null);
  return isExplained(other) || tellsMore ? other : usual;
}

const isExplained = ({ total, balanced, items }: ReceiptParse): boolean =>
  total !== null && balanced && items.length > 0;

/** Of trips abroad too. */
const CURRENCY = '(?:AUD|EUR|GBP|USD|NZD|SGD|THB|MYR|INR|NPR|FJD|JPY|CHF|Rs\\.?|[€£¥฿₹])';
const CURRENCY_AFTER = new RegExp(`(?<=\\d)\\s*${CURRENCY}\\s*$`, 'i');
const CURRENCY_BEFORE = new RegExp(`(?<![a-z])${CURRENCY}\\s*\\$?\\s*(?=\\d)`, 'i');

/** Thousands are written with a point where nobody counts in cents. */
const WHOLE_THOUSANDS =
  /(?:\b(?:Rp|IDR|VND)\b\.?|₫)\s*(\d{1,3}(?:[.,]\d{3})+)\s*$|(\d{1,3}(?:[.,]\d{3})+)\s*(?:IDR|VND|₫|đ)\s*$/i;

const withCents = (text: string): string =>
  text
    .replace(WHOLE_THOUSANDS, (_, after = '', before = '') => `$${`${after}${before}`.replace(/\./g, ',')}`)
    .replace(CURRENCY_AFTER, '')
    .replace(CURRENCY_BEFORE, '$')
    .replace(/\$\s*(?:\d{1,3}(?:,\d{3})+|\d{1,4})\s*$/, (amount) => `${amount.trimEnd()}.00`);

/** The way to put text boxes together that explains the receipt best. */
function parseBoxes(lines: readonly OcrLine[], printedCents?: number | null): ReceiptParse {
  const kept = dropMarginJunk(lines);
  const measured = measure(kept);
  if (!measured)
    return normalizeRows(
      kept.map(({ text }) => text),
      printedCents,
    );

  let accepted: ReceiptParse | null = null;
  let fallback: { parse: ReceiptParse; unpriced: number; drift: number } | null = null;
  for (const drift of driftHypotheses(measured)) {
    const rows = buildRows(measured, drift);
    const parse = normalizeRows(rows, printedCents);
    if (isExplained(parse)) {
      if (parse.discrepancy === 0) return parse;
      accepted ??= parse;
      continue;
    }
    const unpriced = bareProducts(rows);
    const isBetter =
      !fallback ||
      unpriced < fallback.unpriced ||
      (unpriced === fallback.unpriced && Math.abs(drift) < Math.abs(fallback.drift));
    if (isBetter) fallback = { parse, unpriced, drift };
  }
  return accepted ?? fallback?.parse ?? normalizeRows([], printedCents);
}

/** The rows alone, put together in the likeliest way. */
export function joinLinesByRow(lines: readonly OcrLine[]): string[] {
  const kept = dropMarginJunk(lines);
  const measured = measure(kept);
  return measured ? buildRows(measured, driftHypotheses(measured)[0] ?? 0) : kept.map(({ text }) => text);
}

/** How many products lost their price. */
function bareProducts(rows: readonly string[]): number {
  const kinds = rows.map((row) => classifyRow(row).kind);
  const first = kinds.indexOf('item');
  if (first < 0) return 0;
  const products = kinds.slice(first);
  const end = products.findIndex((kind) => kind === 'total' || kind === 'subtotal');
  return products.slice(0, end < 0 ? undefined : end).filter((kind) => kind === 'bare').length;
}

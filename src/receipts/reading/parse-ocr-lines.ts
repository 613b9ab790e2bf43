import type { OcrLine, ReceiptParse } from '../records';
import { classifyRow } from './classify-row';
import { normalizeRows } from './normalize-rows';
import { buildRows, driftHypotheses, dropMarginJunk, measure } from './ocr-rows';

/** Reads a receipt whose rows are whole. */
export const parseReceipt = (rows: readonly string[], printedCents?: number | null): ReceiptParse =>
  normalizeRows(rows, { printedCents });

/** Reads a receipt from loose text boxes: the way to put them together that explains the receipt best. */
export function parseOcrLines(lines: readonly OcrLine[], printedCents?: number | null): ReceiptParse {
  const kept = dropMarginJunk(lines);
  const measured = measure(kept);
  if (!measured)
    return parseReceipt(
      kept.map(({ text }) => text),
      printedCents,
    );

  let accepted: ReceiptParse | null = null;
  let fallback: { parse: ReceiptParse; unpriced: number; drift: number } | null = null;
  for (const drift of driftHypotheses(measured)) {
    const rows = buildRows(measured, drift);
    const parse = parseReceipt(rows, printedCents);
    if (parse.total !== null && parse.balanced && parse.items.length > 0) {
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
  return accepted ?? fallback?.parse ?? parseReceipt([], printedCents);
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

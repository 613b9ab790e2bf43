import type { OcrLine, ReceiptParse } from '../records';
import { classifyRow, type RowClass } from './classify-row';
import { normalizeRows } from './normalize-rows';
import { buildRows, driftHypotheses, dropMarginJunk, measure } from './ocr-rows';
import { extractPurchaseMoment } from './purchase-text';
import { DATE_LIKE, money, trailingAmount } from './row-text';

export { todayStr as localToday } from '@/money/dates';
export { isAdjustmentLine } from '../lines/receipt-line';
export { resolveMerchant } from './merchant';
export { coversItems, normalizeRows } from './normalize-rows';
export { extractPurchaseMoment } from './purchase-text';

/** Reads a receipt whose rows are whole. */
export const parseReceipt = (rows: readonly string[], printedCents?: number | null): ReceiptParse =>
  inAnyNotation(rows, printedCents, {
    textOf: (text) => text,
    withText: (_, text) => text,
    rowsOf: (texts) => texts,
    parse: normalizeRows,
  });

/** Reads a receipt from loose text boxes. */
export const parseOcrLines = (lines: readonly OcrLine[], printedCents?: number | null): ReceiptParse =>
  inAnyNotation(lines, printedCents, {
    textOf: ({ text }) => text,
    withText: (line, text) => ({ ...line, text }),
    rowsOf: joinLinesByRow,
    parse: parseBoxes,
  });

type Reading<Row> = {
  textOf: (row: Row) => string;
  withText: (row: Row, text: string) => Row;
  rowsOf: (rows: readonly Row[]) => readonly string[];
  parse: (rows: readonly Row[], printedCents?: number | null) => ReceiptParse;
};

/**
 * Stalls print "$14", and some tills "14.00 AUD", "14,00 €" or "Rp 45.000". Offers and card slips are worded like that
 * too, so such amounts count only where the usual ones don't explain the receipt.
 */
function inAnyNotation<Row>(
  rows: readonly Row[],
  printedCents: number | null | undefined,
  { textOf, withText, rowsOf, parse }: Reading<Row>,
): ReceiptParse {
  /** Null when it changes nothing. */
  const rewritten = (rewrite: (text: string) => string) => {
    const changed = rows.map((row) => {
      const text = rewrite(textOf(row));
      return text === textOf(row) ? row : withText(row, text);
    });
    return changed.some((row, index) => row !== rows[index]) ? changed : null;
  };
  const notations = [
    () => {
      const dollars = rewritten(withCents);
      return dollars && parse(dollars, printedCents);
    },
    () => {
      const inThousands = countsInThousands(rows.map(textOf)) && !rowsOf(rows).some(isSumInCents);
      const thousands = inThousands ? rewritten(thousandsAsDollars) : null;
      return thousands && times(1000, parse(thousands, printedCents && Math.round(printedCents / 1000)));
    },
    () => {
      const texts = rows.map(textOf);
      const whole = texts.some(hasCents) ? null : rewritten(wholeAsCents(texts));
      const read = whole && times(100, parse(whole, printedCents && Math.round(printedCents / 100)));
      // Numbers without a sign can be anything: only those count that add up.
      return read && isExplained(read) && read.items.length > 1 ? read : null;
    },
  ];
  let best = parse(rows, printedCents);
  for (const read of notations) {
    if (isExplained(best)) break;
    const other = read();
    const tellsMore = best.items.length === 0 || (best.total === null && other?.total != null);
    if (other && (isExplained(other) || tellsMore)) best = other;
  }
  return best;
}

const isExplained = ({ total, balanced, items }: ReceiptParse): boolean =>
  total !== null && balanced && items.length > 0;

/** Of trips abroad too. */
const CURRENCY = '(?:AUD|EUR|GBP|USD|NZD|SGD|THB|MYR|INR|NPR|FJD|JPY|CHF|Rs\\.?|[€£¥฿₹])';
/** The letter of a tax may follow. */
const CURRENCY_AFTER = new RegExp(`(?<=\\d)\\s*${CURRENCY}(?=(?:\\s[A-Z])?\\s*$)`, 'i');
const CURRENCY_BEFORE = new RegExp(`(?<![a-z])${CURRENCY}\\s*\\$?\\s*(?=\\d)`, 'i');

/** "1,95 1": a tax that has a number. */
const TAX_NUMBER = /(?<=\d[.,]\d{2})\s[1-9]\s*$/;

const withCents = (text: string): string =>
  text
    .replace(TAX_NUMBER, '')
    .replace(CURRENCY_AFTER, '')
    .replace(CURRENCY_BEFORE, '$')
    .replace(/\$\s*(?:\d{1,3}(?:,\d{3})+|\d{1,4})\s*$/, (amount) => `${amount.trimEnd()}.00`);

/** In Bali or Vietnam nobody counts in cents, and a meal costs "45.000". */
const WHOLE_BEFORE = /(?<![a-z])(?:Rp|IDR|VND|₫)\.?\s*(?=\d)/gi;
const WHOLE_AFTER = /(?<=\d)(?:\s*,-)?\s*(?:IDR|VND|₫|đ)?\s*$/i;
const WHOLE_AMOUNT = /(?<![\d.,])(\d{1,3}(?:[.,]\d{3})*)[.,](\d{2})\d(?!\d|[.,]\d)/g;

const thousandsAsDollars = (text: string): string =>
  text.replace(WHOLE_BEFORE, '$').replace(WHOLE_AFTER, '').replace(WHOLE_AMOUNT, '$1.$2');

/** On fuel receipts "LITRES 35.420" and "PRICE/L 1.759" stand above "TOTAL 62.30". */
const isSumInCents = (text: string): boolean =>
  ['total', 'tender'].includes(classifyRow(text).kind) || /[$£€]\s*\d+[.,]\d{2}$/.test(text);

function countsInThousands(texts: readonly string[]): boolean {
  const ending = (amount: RegExp) =>
    texts.filter((text) => amount.test(text.replace(WHOLE_AFTER, ''))).length;
  return ending(/(?<![\d.,])\d{1,3}(?:[.,]\d{3})+$/) > ending(/(?<![\d.,])\d+[.,]\d{2}$/);
}

/** Nor in Japan, where a beer costs "650" and a dinner "8,800". */
const WHOLE_END = /(?<![\d.,:/-])(?:\d{1,3}(?:,\d{3})+|\d{2,6})$/;

const hasCents = (text: string): boolean => trailingAmount(text) !== null && !DATE_LIKE.test(text);

/** Where prices have a sign, other numbers are none. */
function wholeAsCents(texts: readonly string[]): (text: string) => string {
  const unsigned = (text: string) => text.trim().replace(CURRENCY_AFTER, '').replace(CURRENCY_BEFORE, '$');
  const isSigned = (text: string) => unsigned(text) !== text.trim();
  const haveSigns = texts.some(isSigned);
  return (text) =>
    (haveSigns && !isSigned(text)) || extractPurchaseMoment([text]).purchaseDate
      ? text
      : unsigned(text).replace(WHOLE_END, (amount) => (money(`${amount}.00`) / 10_000).toFixed(2));
}

/** The receipt with its amounts in the units in which they were printed. */
function times(factor: number, parse: ReceiptParse): ReceiptParse {
  const whole = <Amount extends number | null>(amount: Amount) =>
    (amount === null ? null : Math.round(amount * factor)) as Amount;
  return {
    ...parse,
    items: parse.items.map((item) => ({
      ...item,
      price: whole(item.price),
      basePrice: whole(item.basePrice),
      unitPrice: whole(item.unitPrice),
      adjustments: item.adjustments.map((change) => ({ ...change, amountCents: whole(change.amountCents) })),
    })),
    total: whole(parse.total),
    subtotal: whole(parse.subtotal),
    itemsTotal: whole(parse.itemsTotal),
    savings: whole(parse.savings),
    cashOut: whole(parse.cashOut),
    discrepancy: whole(parse.discrepancy),
  };
}

/** The way to put text boxes together that explains the receipt best. */
function parseBoxes(lines: readonly OcrLine[], printedCents?: number | null): ReceiptParse {
  const kept = dropMarginJunk(lines);
  const measured = measure(kept);
  if (!measured)
    return normalizeRows(
      kept.map(({ text }) => text),
      printedCents,
    );

  let exact: { parse: ReceiptParse; drift: number } | null = null;
  let accepted: ReceiptParse | null = null;
  let fallback: { parse: ReceiptParse; mislaid: number; drift: number } | null = null;
  for (const drift of driftHypotheses(measured)) {
    const rows = buildRows(measured, drift);
    const parse = normalizeRows(rows, printedCents);
    if (isExplained(parse) && (parse.total ?? 0) > 0) {
      // Prices moved up or down by a row may come to the same, and few photos are taken that crooked.
      if (parse.discrepancy !== 0) accepted ??= parse;
      else if (!exact || Math.abs(drift) < Math.abs(exact.drift) * 0.75) exact = { parse, drift };
      continue;
    }
    const signs = [
      // When all prices move by a row, the name that is left without one at the top looks like a heading.
      Math.abs(drift) > 0.5 * measured.pitch,
      // While a price can't be read, the others come to less than the total.
      parse.discrepancy < 0,
    ];
    const mislaid = mislaidPrices(rows) + signs.filter(Boolean).length;
    const isBetter =
      !fallback ||
      mislaid < fallback.mislaid ||
      (mislaid === fallback.mislaid && Math.abs(drift) < Math.abs(fallback.drift));
    if (isBetter) fallback = { parse, mislaid, drift };
  }
  return exact?.parse ?? accepted ?? fallback?.parse ?? normalizeRows([], printedCents);
}

/** The rows alone, put together in the likeliest way. */
export function joinLinesByRow(lines: readonly OcrLine[]): string[] {
  const kept = dropMarginJunk(lines);
  const measured = measure(kept);
  return measured ? buildRows(measured, driftHypotheses(measured)[0] ?? 0) : kept.map(({ text }) => text);
}

/** How many products lost their price, and how many prices stand beside no product. */
function mislaidPrices(rows: readonly string[]): number {
  const read = rows.map((row) => classifyRow(row));
  const end = read.findIndex(({ kind }) => kind === 'total' || kind === 'subtotal');
  const bill = end < 0 ? read : read.slice(0, end);
  const first = bill.findIndex(({ kind }) => kind === 'item');
  const products = first < 0 ? [] : bill.slice(first);
  // "BANANAS" has its price on the next row: "0.752 kg @ $3.90/kg 2.93".
  const hasPrice = (row?: RowClass) =>
    row?.kind === 'modifier' &&
    (row.adjustment === 'weight' || row.adjustment === 'quantity') &&
    row.cents === row.impliedCents;
  const bare = products.filter(({ kind }, index) => kind === 'bare' && !hasPrice(products[index + 1]));
  const alone = bill.filter(({ kind }, index) => kind === 'skip' && trailingAmount(rows[index] ?? ''));
  return bare.length + alone.length;
}

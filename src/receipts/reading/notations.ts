/**
 * Other ways to write amounts than "$14.00". Offers and card slips are worded like that too, so such amounts count only
 * where the usual ones don't explain the receipt.
 */
import type { ReceiptParse } from '../records';
import { hasDate } from './purchase-text';
import { CURRENCY, DATE_LIKE, LOST_POINT, money, trailingAmount } from './row-text';
import { TOTAL } from './row-words';

type Notation = {
  /** What one unit of the rewritten amounts is worth. */
  worth: number;
  /** Writes a text's amounts as usual. Null where the receipt is not written like that. */
  rewriteFor: (texts: readonly string[], hasUsualTotal: () => boolean) => ((text: string) => string) | null;
  /** Numbers without a sign can be anything: only those count that add up. */
  mustAddUp?: boolean;
};

const ZERO_FIRST = /(?<![\d.,:/-])0(?=\d[.,]\d{2}\s*$)/;

export const NOTATIONS: readonly Notation[] = [
  { worth: 1, rewriteFor: () => endingInAmount },
  { worth: 1, rewriteFor: () => withCents },
  {
    worth: 1000,
    // On fuel receipts "LITRES 35.420" and "PRICE/L 1.759" stand above "TOTAL 62.30".
    rewriteFor: (texts, hasUsualTotal) =>
      countsInThousands(texts) && !hasUsualTotal() ? thousandsAsDollars : null,
  },
  {
    worth: 100,
    rewriteFor: (texts) => (texts.some(hasCents) ? null : wholeAsCents(texts.some(isSigned))),
    mustAddUp: true,
  },
  {
    // Only the total may have a sign.
    worth: 100,
    rewriteFor: (texts) => (texts.some(hasCents) ? null : wholeAsCents(false)),
    mustAddUp: true,
  },
  {
    // A point that text recognition lost.
    worth: 1,
    rewriteFor: (texts) => (texts.some(hasCents) ? withPoint : null),
    mustAddUp: true,
  },
  // No amount is printed as "01.47".
  ...['9', '8', '6'].map((digit) => ({
    worth: 1,
    rewriteFor: () => (text: string) => text.replace(ZERO_FIRST, digit),
    mustAddUp: true,
  })),
];

/** "$43.93 B&B", "1,95 1" and "$88.97 (2 items)" have the edge of the paper, the number of a tax or a note behind them. */
const endingInAmount = (text: string): string =>
  text.replace(/(?<=\d[.,]\d{2})(?:\s+(?:[1-9]|(?!cr\b)[^\s\d]{1,4}|\([^()]+\))){1,2}\s*$/i, '');

// --- "$14" on a stall, "14.00 AUD" and "14,00 €" on some tills ---

/** The letter of a tax may follow. */
const CURRENCY_AFTER = new RegExp(`(?<=\\d)\\s*${CURRENCY}(?=(?:\\s[A-Z])?\\s*$)`, 'i');
const CURRENCY_BEFORE = new RegExp(`(?<![a-z])${CURRENCY}\\s*\\$?\\s*(?=\\d)`, 'i');
const withCents = (text: string): string =>
  endingInAmount(text)
    .replace(CURRENCY_AFTER, '')
    .replace(CURRENCY_BEFORE, '$')
    .replace(/\$\s*(?:\d{1,3}(?:,\d{3})+|\d{1,4})\s*$/, (amount) => `${amount.trimEnd()}.00`);

// --- In Bali or Vietnam nobody counts in cents, and a meal costs "45.000" ---

const WHOLE_BEFORE = /(?<![a-z])(?:Rp|IDR|VND|₫)\.?\s*(?=\d)/gi;
const WHOLE_AFTER = /(?<=\d)(?:\s*,-)?\s*(?:IDR|VND|₫|đ)?\s*$/i;
const WHOLE_AMOUNT = /(?<![\d.,])(\d{1,3}(?:[.,]\d{3})*)[.,](\d{2})\d(?!\d|[.,]\d)/g;

const thousandsAsDollars = (text: string): string =>
  text.replace(WHOLE_BEFORE, '$').replace(WHOLE_AFTER, '').replace(WHOLE_AMOUNT, '$1.$2');

function countsInThousands(texts: readonly string[]): boolean {
  const ending = (amount: RegExp) =>
    texts.filter((text) => amount.test(text.replace(WHOLE_AFTER, ''))).length;
  return ending(/(?<![\d.,])\d{1,3}(?:[.,]\d{3})+$/) > ending(/(?<![\d.,])\d+[.,]\d{2}$/);
}

// --- In Japan and Thailand a beer costs "650" and a dinner "8,800" ---

const WHOLE_END = /(?<![\d.,:/-])(?:\d{1,3}(?:,\d{3})+|\d{2,6})$/;

const hasCents = (text: string): boolean => trailingAmount(text) !== null && !DATE_LIKE.test(text);

const unsigned = (text: string): string =>
  text.trim().replace(CURRENCY_AFTER, '').replace(CURRENCY_BEFORE, '$');
const isSigned = (text: string): boolean => unsigned(text) !== text.trim();

/** Where prices have a sign, other numbers are none. */
const wholeAsCents =
  (haveSigns: boolean) =>
  (text: string): string =>
    (haveSigns && !isSigned(text)) || hasDate(text)
      ? text
      : unsigned(text).replace(WHOLE_END, (amount) => (money(`${amount}.00`) / 10_000).toFixed(2));

/** Without a gap in its place only behind a sign, or of a total: other numbers are those of phones, cards and tills. */
function withPoint(text: string): string {
  const parted = text.replace(LOST_POINT, '.');
  const signed = parted.replace(/(?<=\$)(\d{1,4})(\d{2})(?![\d.,])/, '$1.$2');
  const total = TOTAL.test(text) ? signed.replace(/(?<![\d.,:/-])(\d{1,4})(\d{2})$/, '$1.$2') : signed;
  return endingInAmount(total);
}

/** The receipt with its amounts in the units in which they were printed. */
export function times(factor: number, parse: ReceiptParse): ReceiptParse {
  if (factor === 1) return parse;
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

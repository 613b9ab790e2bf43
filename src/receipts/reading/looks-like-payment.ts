/** Tells the screen that confirms a payment from a receipt. */
import type { OcrLine } from '../records';
import { cleanLines, isStatusBar } from './screen-lines';

const STRONG = [
  /\bosko\b/i,
  /\bpay ?[il]d\b/i,
  /\bapple ?pay\b/i,
  /\bgoogle ?pay\b/i,
  /\bpaid to\b/i,
  /\bpayment (?:to|sent|details|received|complete)\b/i,
  /\b(?:payment|transfer) successful\b/i,
  /\b(?:sent|transfer|transferred) to\b/i,
  /\btransaction details\b/i,
  /\byou (?:paid|sent)\b/i,
  /\bbsb\b/i,
  /\bbpay\b/i,
  /\bfast payment\b/i,
  /\bdirect debit\b/i,
  /\bcard purchase\b/i,
];
const MEDIUM = [
  /\breference\b/i,
  /\bdescription\b/i,
  /\bpending\b/i,
  /\bcompleted?\b/i,
  /\breceipt number\b/i,
  /\btransaction (?:id|type|date)\b/i,
  /\bcard ending\b/i,
  /(?:•{2,}|\*{3,}|xx)\s?\d{4}\b/i,
  /\bshare\b/i,
  /\bwallet\b/i,
  /\bcategory\b/i,
  /\bdone\b/i,
  /\bpayee\b/i,
];
const RECEIPT = [
  /\btax invoice\b/i,
  /\babn\b/i,
  /\bgst\b/i,
  /\bsub[- ]{0,2}total\b/i,
  /\bqty\b/i,
  /\bchange\b/i,
  /\brounding\b/i,
];

/** Banks show what was spent as a negative amount; a paper receipt has other prices beside it. */
const SPENT = /^[-−–—]\s*(?:AU?)?[$€£]\s?\d[\d,]*[.,]\d{2}$/;
const PRICE = /\d[.,]\d{2}\b/;

/** `itemCount` is how many items the same photo gave when it was read as a receipt. */
export function looksLikePayment(lines: readonly OcrLine[], itemCount = 0): boolean {
  const screen = cleanLines(lines);
  const found = (patterns: readonly RegExp[]) =>
    patterns.filter((pattern) => screen.some(({ text }) => pattern.test(text))).length;
  const prices = screen.filter(({ text }) => PRICE.test(text));
  const score =
    2 * found(STRONG) +
    found(MEDIUM) -
    2 * found(RECEIPT) +
    (screen.some(isStatusBar) ? 1 : 0) -
    (prices.length >= 5 ? 3 : 0) +
    (prices.length <= 2 && prices.some(({ text }) => SPENT.test(text)) ? 2 : 0);
  return score >= (itemCount >= 3 ? 5 : 3);
}

/** Small readers for one printed row of a receipt, worded as Australian receipts are. */
import { toCents, toDollars } from '@/money/money';

/** More is no price of a receipt row, but a number of some kind. */
const MAX_LINE_CENTS = 500_000;

/** What an expense can hold: totals and payments may be larger than any price. */
export const MAX_TOTAL_CENTS = 9_999_999_999;

/** The largest amount by which a bill is rounded. */
export const MAX_ROUND_OFF_CENTS = 9;

/**
 * "COKE 1.25L" and "PINE 2.40M" end in a size; what bills credit has "CR" behind it. In "GAN 3- $39.99" the name goes on
 * below.
 */
export const TRAILING_AMOUNT =
  /((?<!\w)[-−]|[-−](?!\s))?\s*(?:\b(?:AU?|NZ|US|HK|S)(?=\$))?([$£€¥฿₹]?)\s*(\d{1,3}(?:[.,]\d{3})+[.,]\d{2}|\d{1,6}[.,]\d{2})(?![LM]|\s?L\b)\s*(-|[Cc][Rr]\b)?\s*€?\s*(?:[A-Z*#%^](?:\s?\*)?)?\s*$/;
/** A discount whose last digit was cut off. */
const CUT_MARKED_NEGATIVE = /(-|−)\s*(?:AU?\$|AS)\s*(\d{1,4}[.,]\d)\s*$/;
/** Text recognition reads "A$" as "AS" often enough. */
const ENDS_IN_CURRENCY = /(?:AU?\$|AS)\s*$/i;

/** Of trips abroad too. */
export const CURRENCY = '(?:AUD|EUR|GBP|USD|NZD|SGD|THB|MYR|RM|INR|NPR|FJD|JPY|CHF|Rs\\.?|[€£¥฿₹])';
const CURRENCY_AT_END = new RegExp(`\\s+${CURRENCY}$`);

/**
 * Wide print reads "12. 50", "12 .50", "$12 50" and "1, 199.00", and two columns that say the same "762.90 7 62.90".
 */
export const withClearAmounts = (text: string): string =>
  text
    .replace(/(?<=(?<![\d.,])\d{1,4}[.,])\s+(?=\d{2}(?!\d|[.,:]\d|\s[a-z]{3})|\d{3}(?!\d))/g, '')
    .replace(/(?<=\s\$?\d{1,4})\s+(?=[.,]\d{2}\W*$)/, '')
    .replace(/(?<=\s\$\d{1,4})\s(?=\d{2}$)/, '.')
    .replace(/(?<!\d)(\d)(\d+[.,]\d{2})\s+\1\s+\2$/, '$1$2 $1$2')
    .replace(/(?<=\d[.,]\d{2})[?!'’`"]+$/, '');

/** What stands in the place of a price's point: "54 00", "32-00". */
export const LOST_POINT = /(?<=\s[$£]?\d{1,3})[\s-](?=\d\d$)/;

export const DATE_LIKE = /\d{1,2}[/.-]\d{1,2}[/.-]\d{2,4}/;

/** Signs that tills put before a name, and what text recognition makes of them. */
const LEAD_JUNK = /^[\s*#^“”"'‘’>·•%\-–—.]+/;
const LEAD_COUNT = /^(\d{1,3})\s*[xX×@*]\s+(?=[A-Za-z])/;

export type RowAmount = {
  cents: number;
  /** From the start of the amount, with its signs, to the end of the row. */
  length: number;
  negative: boolean;
  /** A currency sign stands before it. */
  signed: boolean;
};

/** The amount at the end of a row. */
export function trailingAmount(text: string, most = MAX_LINE_CENTS): RowAmount | null {
  const match = TRAILING_AMOUNT.exec(text);
  if (!match) return cutAmount(text);
  const [all, minusBefore, dollar, digits = '', minusAfter] = match;
  const cents = money(digits);
  if (cents > most) return null;
  const negative = !!minusBefore || !!minusAfter;
  const beforeDigits = text.slice(0, match.index + all.indexOf(digits));
  return {
    cents: negative ? -cents + 0 : cents,
    length: all.length,
    negative,
    signed: !!dollar || ENDS_IN_CURRENCY.test(beforeDigits),
  };
}

/** The row with another amount in the place of its last letters. */
export const withAmount = (text: string, length: number, cents: number): string =>
  `${text.slice(0, -length)} ${toDollars(cents).toFixed(2)}`;

/** "AUD 43.30" stands apart from its "TOTAL". */
const LEADING_CURRENCY = new RegExp(`^${CURRENCY}\\s*(?=\\$?\\d)`);

export function isLoneAmount(text: string): boolean {
  const amount = text.replace(LEADING_CURRENCY, '');
  return amount.trim() !== '' && trailingAmount(amount, MAX_TOTAL_CENTS)?.length === amount.length;
}

function cutAmount(text: string): RowAmount | null {
  const match = CUT_MARKED_NEGATIVE.exec(text);
  const cents = money(match?.[2] ?? '');
  if (!match || !(cents <= MAX_LINE_CENTS)) return null;
  return { cents: -cents + 0, length: match[0].length, negative: true, signed: true };
}

/** "3,10" and "3.10" are both 310, and "1,149.00" and "1.149,00" are 114900. */
export const money = (text: string): number =>
  toCents(Number.parseFloat(text.replace(/[.,](?=\d{3}(?:[.,]\d{3})*[.,]\d)/g, '').replace(',', '.')));

/** The name in a row's text, without counts, signs and prices around it. */
export const cleanName = (text: string): string =>
  text
    .replace(LEAD_JUNK, '')
    .replace(LEAD_COUNT, '')
    .replace(/[#*:\s]+$/, '')
    .replace(/(?:\s+(?:qty\.?|\$))+$/i, '')
    .replace(/(?:\s+(?:AU?\$|AS)[\dOIl.,@]*)+$/, '')
    .replace(CURRENCY_AT_END, '')
    .replace(/\s{2,}/g, ' ')
    .trim();

/** The row's words alone. */
export const wordsOf = (text: string): string => cleanName(text.replace(TRAILING_AMOUNT, ' '));

export const hasWord = (text: string): boolean => /[a-z]{2}/i.test(text);

/** The count before a name: "3 x MILK". */
export function leadingQuantity(text: string): number | null {
  const count = LEAD_COUNT.exec(text.replace(LEAD_JUNK, ''))?.[1];
  return count ? Number(count) : null;
}

/** A count whose digits may have been read as letters. */
export const readQuantity = (text: string): number =>
  Math.max(1, Number.parseInt(text.replace(/O/g, '0').replace(/[IlY]/g, '1'), 10) || 1);

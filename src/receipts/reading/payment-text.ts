/** Small readers for the texts of a payment: money, days and whom it went to. */
import { addDays } from '@/money/dates';
import { matchMerchant } from '@/money/merchants';
import { guardMoment, type PurchaseMoment } from '@/money/purchase-moment';
import { cutText } from '@/money/text';
import { extractPurchaseMoment, localToday } from './parse-ocr-lines';
import { calendarDay, clockTime, firstTime, hasDate, monthNumber } from './purchase-text';

const MAX_PAYMENT = 100_000;

/**
 * The grouped forms come before the plain one, so "1,234.50" is taken whole. Blanks between
 * thousands count only with a comma and cents behind them, as in "1 234,50".
 */
const AMOUNT =
  '((?<!\\d)\\d{1,3}(?:\\s\\d{3})+,\\d{2}|\\d{1,3}(?:[.,]\\d{3})+(?:[.,]\\d{2})?|\\d+(?:[.,]\\d{2})?)(?!\\d)';
/**
 * The amount lands in the first group behind a currency sign and in the second before one. A minus
 * is matched but not captured, so moneyIn gives the size of a payment, not its direction.
 */
export const MONEY = new RegExp(
  `[-−–—]?\\s*(?:(?:(?:AU?|R)?\\$|[€£]|AUD\\s?)\\s?${AMOUNT}|${AMOUNT}\\s?(?:AUD\\b|€))`,
  'i',
);

/** The first sum of money with a currency. */
export function moneyIn(text: string): number | null {
  const [, behind, before = ''] = MONEY.exec(text) ?? [];
  // A separator before three digits marks thousands and goes; a comma still left is the decimal
  // one: "1.234,50" → "1234,50" → 1234.5. Without a match the empty text becomes 0, which the next
  // line turns into null.
  const amount = Number((behind ?? before).replace(/[.,\s](?=\d{3})/g, '').replace(',', '.'));
  return amount > 0 && amount < MAX_PAYMENT ? amount : null;
}

const MONTH = '(jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*';
/** A day's name with nothing but a date or a time after it: "Sunil" and "Friday drinks" are none. */
const NAMED_DAY = new RegExp(
  `^(?:today|yesterday|mon(?:day)?|tue(?:s(?:day)?)?|wed(?:nesday)?|thu(?:r(?:s(?:day)?)?)?|fri(?:day)?|sat(?:urday)?|sun(?:day)?)` +
    `(?:[\\s\\d,.:/·•-]|\\b(?:at|am|pm|${MONTH})\\b|(?<=\\d)(?:am|pm|st|nd|rd|th)\\b)*$`,
  'i',
);

export const isDateish = (text: string): boolean =>
  NAMED_DAY.test(text) || /^\d{1,2}:\d{2}\s*(?:am|pm)?$/i.test(text) || hasDate(text);

const DAY_MONTH = new RegExp(`\\b(\\d{1,2})\\s+${MONTH}\\b`, 'i');
const MONTH_DAY = new RegExp(`\\b${MONTH}\\s+(\\d{1,2})\\b`, 'i');

/** When it was paid; banks like to say "Today" or leave the year out. */
export function paymentMoment(texts: readonly string[], today = localToday(), now?: string): PurchaseMoment {
  // A date with its year wins over "Today" or "3 Mar" in any text, even one further up.
  const { purchaseDate, purchaseTime } = extractPurchaseMoment(texts, today);
  if (purchaseDate) return guardMoment(purchaseDate, purchaseTime, today, now);
  for (const text of texts) {
    const date = dayWithoutYear(text, today);
    if (date) return guardMoment(date, clockTime(text) ?? firstTime(texts), today, now);
  }
  return { date: null, time: null };
}

/**
 * Without a year, the latest such day that is not to come is meant: on 2026-01-05, "28 Dec" gives
 * 2025-12-28. ISO days compare correctly as plain text. "29 Feb" also falls back a year when this
 * one has no such day.
 */
function dayWithoutYear(text: string, today: string): string | null {
  if (/\btoday\b/i.test(text)) return today;
  if (/\byesterday\b/i.test(text)) return addDays(today, -1);
  const [, day, word] = DAY_MONTH.exec(text) ?? [];
  const [, otherWord, otherDay] = MONTH_DAY.exec(text) ?? [];
  // The dash matches no month, so the result is 0 and both calendar lookups below are skipped.
  const month = monthNumber(word ?? otherWord ?? '-');
  const year = Number(today.slice(0, 4));
  const dayNumber = Number(day ?? otherDay);
  const thisYear = month ? calendarDay(year, month, dayNumber) : null;
  return thisYear && thisYear <= today ? thisYear : month ? calendarDay(year - 1, month, dayNumber) : null;
}

const MAX_PAYEE = 60;
const PROCESSOR = /^(?:sq|sp|paypal|pp|zlr|ls|tst|sumup|square|stripe|lsp|ezi|smp) ?\*\s*/i;
const CARD_AT_END = /\s+(?:card\s+)?(?:x{2,}|\*{2,}|•{2,})\s?\d{4}$/i;
const PLACES = /(?:\s+(?:au|aus|australia|nsw|vic|qld|wa|sa|tas|act|nt|ns|vi|ql))+$/i;

/** The name on a card statement without what banks and terminals put around it. */
export function tidyPayee(text: string | null | undefined): string | null {
  // The order matters, as most patterns look only at the end: "SQ *BLUE CAFE 0412 NSW AU" must
  // lose its places before the number is last and can go, which leaves "BLUE CAFE".
  const name = (text ?? '')
    .replace(/\s+/g, ' ')
    .trim()
    .replace(PROCESSOR, '')
    .replace(CARD_AT_END, '')
    .replace(PLACES, '')
    .replace(/\s+\d{3,}$/, '')
    .replace(/[\s,.;:-]+$/, '')
    .trim();
  if (!/\p{L}/u.test(name)) return null;
  const known = matchMerchant(name);
  // Three capitals in a row are needed, so short names such as "BP" keep their case.
  const shouts = !/\p{Ll}/u.test(name) && /\p{Lu}{3}/u.test(name);
  const written =
    known?.label ??
    (shouts ? name.toLowerCase().replace(/(^|[\s&/(-])(\p{L})/gu, (found) => found.toUpperCase()) : name);
  return cutText(written, MAX_PAYEE).trim();
}

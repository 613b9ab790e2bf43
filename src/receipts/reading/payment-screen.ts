/** Reads the screen of a bank's or a wallet's app that confirms a payment. */
import { addDays } from '@/money/dates';
import { matchMerchant } from '@/money/merchants';
import { guardMoment, type PurchaseMoment } from '@/money/purchase-moment';
import { cutText } from '@/money/text';
import type { OcrLine, PaymentRead } from '../records';
import { extractPurchaseMoment, localToday } from './parse-ocr-lines';
import { calendarDay, clockTime, firstTime, monthNumber } from './purchase-text';

export const NO_PAYMENT: PaymentRead = {
  amount: null,
  payee: null,
  reference: null,
  moment: { date: null, time: null },
};

const MAX_PAYMENT = 100_000;
const MAX_PAYEE = 60;
const MAX_REFERENCE = 80;

const MONEY = /[-−–—]?\s*(?:(?:AU?)?\$|[€£]|AUD\s?)\s?(\d{1,3}(?:,\d{3})+|\d+)(?:\.(\d{2}))?(?!\d)/i;

/** The first sum of money with a currency. */
export function moneyIn(text: string): number | null {
  const [, whole = '', decimals = '00'] = MONEY.exec(text.replace(/(\d[\d.,]*)\s?AUD\b/i, 'AUD $1')) ?? [];
  const amount = Number(`${whole.replace(/,/g, '')}.${decimals}`);
  return amount > 0 && amount < MAX_PAYMENT ? amount : null;
}

// --- Is it one? ---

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
const STATUS_BAR = /^(?:\d{1,2}:\d{2}|\d{1,3}\s?%|5G\+?|5GE|4G|LTE|3G|wi-?fi|sos)$/i;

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

const cleanLines = (lines: readonly OcrLine[]): OcrLine[] =>
  lines.flatMap((line) => (line?.text?.trim() ? [{ ...line, text: line.text.trim() }] : []));

const isStatusBar = ({ text, frame }: OcrLine, index: number): boolean =>
  frame
    ? frame.top < 0.06 && (STATUS_BAR.test(text) || startsWithClock(text))
    : index < 3 && STATUS_BAR.test(text);

/** Readers give the whole bar as one line, with whatever they make of its signs: "9:4 5G 82%". */
const startsWithClock = (text: string): boolean =>
  /^\d{1,2}:(?:\d{2}(?!\d)|.*\d\s?%$)/.test(text) && !hasDate(text);

const hasDate = (text: string): boolean => extractPurchaseMoment([text]).purchaseDate !== null;

/** What a photo shows below the phone's own bar. The top of a paper receipt, with its date and time, stays. */
export function withoutStatusBar(lines: readonly OcrLine[]): readonly OcrLine[] {
  const below = lines.filter((line, index) => !isStatusBar(line, index));
  const isPaper = lines.some(({ text, frame }) => frame && frame.top < 0.06 && hasDate(text));
  return isPaper ? lines : below;
}

// --- What it says ---

const NOT_AMOUNT = /\b(?:balance|available|limit|fee|cash ?back|previous|remaining|credit limit|points?)\b/i;
const AMOUNT = /\b(?:amount|total|you paid|you sent|paid|payment|purchase|charged|spent)\b/i;

const TRANSFER_TO = /\b(?:paid|sent|transferred|payment|transfer)\b.*?\bto\s+(.+?)(?:\s+(?:on|at)\s+\d.*)?$/i;
const YOU_PAID = /^you (?:paid|sent)\s+(.+?)(?:\s+[-−]?(?:AU?\$|\$|AUD).*|\s+(?:on|at)\s+\d.*)?$/i;
const PAYEE_LABEL =
  /^(?:(?:paid|pay|sent|transfer(?:red)?|payment) to|transfer(?:red)? money to|to account|to|payee|merchant|recipient|account name|biller(?: name)?|business|name)\b\s*:?\s*/i;
const REFERENCE_LABEL =
  /^(?:(?:your )?reference|ref|(?:payment )?description|message|note|narrative|memo|what['’]?s it for\??)(?![a-z0-9])\s*:?\s*/i;
const NO_NAME = /^(?:bsb|acc(?:ount)?(?: number| no\.?)?|receipt|transaction id|card)(?![a-z0-9])/i;

/** Whole texts that are part of every such screen. */
const SCREEN_WORDS = new Set(
  `payment|payments|transaction|transactions|details|transaction details|receipt|complete|completed|approved|pending|
processing|successful|payment successful|transfer successful|success|done|share|back|close|today|yesterday|from|to|amount|total|card|debit|credit|visa|
mastercard|eftpos|account|accounts|apple pay|google pay|wallet|osko|payid|pay id|bpay|bank|home|more|help|reference|
description|category|status|date|time|paid|sent|you paid|you sent|payment sent|payment details|view receipt|
report a problem|dispute|merchant|merchant details|location|contact|website`
    .replace(/\n/g, '')
    .split('|'),
);
const isScreenWord = (text: string) => SCREEN_WORDS.has(text.toLowerCase());

export function readPaymentLines(lines: readonly OcrLine[], today = localToday(), now?: string): PaymentRead {
  const screen = cleanLines(lines).filter((line, index) => !isStatusBar(line, index));
  if (screen.length === 0) return NO_PAYMENT;
  const payee = tidyPayee(payeeText(screen));
  const reference = referenceText(screen);
  const repeatsPayee = reference?.toLowerCase() === payee?.toLowerCase();
  return {
    amount: amountOf(screen),
    payee,
    reference: reference && !repeatsPayee ? cutText(reference, MAX_REFERENCE) : null,
    moment: paymentMoment(
      screen.map(({ text }) => text),
      today,
      now,
    ),
  };
}

/** The largest money on the screen that is not a balance or the like. */
function amountOf(screen: readonly OcrLine[]): number | null {
  const heights = screen.flatMap(({ frame }) => frame?.height ?? []).sort((a, b) => a - b);
  const usualHeight = heights[Math.floor(heights.length / 2)] ?? 0;
  const scored = screen.flatMap(({ text, frame }, index) => {
    const amount = moneyIn(text);
    const before = screen[index - 1]?.text ?? '';
    const isOther = NOT_AMOUNT.test(text) || (NOT_AMOUNT.test(before) && !AMOUNT.test(before));
    if (amount === null || isOther) return [];
    const score =
      (frame && usualHeight > 0 ? frame.height / usualHeight : 0) +
      (AMOUNT.test(text) || AMOUNT.test(before) ? 2 : 0) +
      (text.replace(MONEY, '').trim() === '' ? 1 : 0) -
      0.01 * index;
    return [{ amount, score }];
  });
  return scored.sort((a, b) => b.score - a.score)[0]?.amount ?? null;
}

function payeeText(screen: readonly OcrLine[]): string | null {
  for (const pattern of [TRANSFER_TO, YOU_PAID]) {
    for (const { text } of screen) {
      const name = pattern.exec(text)?.[1]?.trim();
      if (name && isPayeeText(name)) return name;
    }
  }
  for (const index of screen.keys()) {
    const name = valueFor(screen, index, PAYEE_LABEL);
    if (name && isPayeeText(name)) return name;
  }
  // Without a label it is the largest text of the upper half.
  const upperLines = Math.max(6, screen.length / 2);
  return (
    screen
      .filter(
        ({ text, frame }, index) =>
          (frame ? frame.top < 0.6 : index < upperLines) &&
          isPayeeText(text) &&
          !PAYEE_LABEL.test(text) &&
          !/^from\b/i.test(text),
      )
      .reduce<OcrLine | null>((best, line) => (best && sizeOf(best) >= sizeOf(line) ? best : line), null)
      ?.text ?? null
  );
}

/** Letters that reach below the line make a text taller, and not larger. */
const sizeOf = ({ text, frame }: OcrLine): number => (frame?.height ?? 0) / (/[gjpqy]/.test(text) ? 1.25 : 1);

function referenceText(screen: readonly OcrLine[]): string | null {
  for (const index of screen.keys()) {
    const value = valueFor(screen, index, REFERENCE_LABEL);
    const counts =
      value &&
      /\p{L}/u.test(value) &&
      moneyIn(value) === null &&
      !isDateish(value) &&
      !PAYEE_LABEL.test(value) &&
      !isScreenWord(value);
    if (counts) return value;
  }
  return null;
}

/** What a label's line says after it, else the text to its right, else the next line. */
function valueFor(screen: readonly OcrLine[], index: number, label: RegExp): string | null {
  const line = screen[index];
  if (!line || !label.test(line.text)) return null;
  const rest = line.text.replace(label, '').trim();
  if (rest) return rest;
  const { frame } = line;
  const beside =
    frame &&
    screen.find(
      (other) =>
        other !== line &&
        other.frame &&
        other.frame.left > frame.left + frame.width / 2 &&
        Math.abs(centre(other.frame) - centre(frame)) < 0.6 * Math.max(other.frame.height, frame.height),
    );
  return (beside || screen[index + 1])?.text ?? null;
}

const centre = ({ top, height }: { top: number; height: number }) => top + height / 2;

const isPayeeText = (text: string): boolean =>
  text.length >= 2 &&
  /\p{L}{2}/u.test(text) &&
  moneyIn(text) === null &&
  !isScreenWord(text) &&
  !isDateish(text) &&
  !REFERENCE_LABEL.test(text) &&
  !NO_NAME.test(text);

const MONTH = '(jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*';
/** A day's name with nothing but a date or a time after it: "Sunil" and "Friday drinks" are none. */
const NAMED_DAY = new RegExp(
  `^(?:today|yesterday|mon(?:day)?|tue(?:s(?:day)?)?|wed(?:nesday)?|thu(?:r(?:s(?:day)?)?)?|fri(?:day)?|sat(?:urday)?|sun(?:day)?)` +
    `(?:[\\s\\d,.:/·•-]|\\b(?:at|am|pm|${MONTH})\\b|(?<=\\d)(?:am|pm|st|nd|rd|th)\\b)*$`,
  'i',
);

const isDateish = (text: string): boolean =>
  NAMED_DAY.test(text) || /^\d{1,2}:\d{2}\s*(?:am|pm)?$/i.test(text) || hasDate(text);

const DAY_MONTH = new RegExp(`\\b(\\d{1,2})\\s+${MONTH}\\b`, 'i');
const MONTH_DAY = new RegExp(`\\b${MONTH}\\s+(\\d{1,2})\\b`, 'i');

/** When it was paid; banks like to say "Today" or leave the year out. */
export function paymentMoment(texts: readonly string[], today = localToday(), now?: string): PurchaseMoment {
  const { purchaseDate, purchaseTime } = extractPurchaseMoment(texts, today);
  if (purchaseDate) return guardMoment(purchaseDate, purchaseTime, today, now);
  for (const text of texts) {
    const date = dayWithoutYear(text, today);
    if (date) return guardMoment(date, clockTime(text) ?? firstTime(texts), today, now);
  }
  return NO_PAYMENT.moment;
}

function dayWithoutYear(text: string, today: string): string | null {
  if (/\btoday\b/i.test(text)) return today;
  if (/\byesterday\b/i.test(text)) return addDays(today, -1);
  const [, day, word] = DAY_MONTH.exec(text) ?? [];
  const [, otherWord, otherDay] = MONTH_DAY.exec(text) ?? [];
  const month = monthNumber(word ?? otherWord ?? '-');
  const year = Number(today.slice(0, 4));
  const dayNumber = Number(day ?? otherDay);
  const thisYear = month ? calendarDay(year, month, dayNumber) : null;
  return thisYear && thisYear <= today ? thisYear : month ? calendarDay(year - 1, month, dayNumber) : null;
}

const PROCESSOR = /^(?:sq|sp|paypal|pp|zlr|ls|tst|sumup|square|stripe|lsp|ezi|smp) ?\*\s*/i;
const CARD_AT_END = /\s+(?:card\s+)?(?:x{2,}|\*{2,}|•{2,})\s?\d{4}$/i;
const PLACES = /(?:\s+(?:au|aus|australia|nsw|vic|qld|wa|sa|tas|act|nt|ns|vi|ql))+$/i;

/** The name on a card statement without what banks and terminals put around it. */
export function tidyPayee(text: string | null | undefined): string | null {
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
  const shouts = !/\p{Ll}/u.test(name) && /\p{Lu}{3}/u.test(name);
  const written =
    known?.label ??
    (shouts ? name.toLowerCase().replace(/(^|[\s&/(-])(\p{L})/gu, (found) => found.toUpperCase()) : name);
  return cutText(written, MAX_PAYEE).trim();
}

/** The answer of the backend's payment reader. */
export function paymentFromReply(reply: unknown, today = localToday(), now?: string): PaymentRead | null {
  const { kind, total, payee, merchant, reference, date_lines, category } = (reply ?? {}) as Record<
    string,
    unknown
  >;
  if (kind !== 'payment' && kind !== 'receipt') return null;
  const dateLines = Array.isArray(date_lines) ? date_lines.map((line) => String(line ?? '')) : [];
  const categoryKey = textOf(category);
  return {
    amount: typeof total === 'number' && total > 0 ? total : null,
    payee: tidyPayee(typeof payee === 'string' ? payee : textOf(merchant)),
    reference: cutText(textOf(reference) ?? '', MAX_REFERENCE) || null,
    moment: paymentMoment(dateLines, today, now),
    ...(categoryKey ? { category: categoryKey } : {}),
  };
}

const textOf = (value: unknown): string | null => (typeof value === 'string' && value.trim()) || null;

/** The second read holds where it says something. */
export function mergePayment(first: PaymentRead, second: PaymentRead | null): PaymentRead {
  if (!second) return first;
  const category = second.category ?? first.category;
  return {
    amount: second.amount ?? first.amount,
    payee: second.payee ?? first.payee,
    reference: second.reference ?? first.reference,
    moment: second.moment.date ? second.moment : first.moment,
    ...(category ? { category } : {}),
  };
}

/** When something was bought, as a receipt's rows tell it. */
import { todayStr } from '@/money/dates';
import { SHORT_MONTHS } from '@/money/month-names';
import type { PurchaseMoment } from '@/money/purchase-moment';
import type { ReceiptParse } from '../records';

/** Days come first, as everywhere in Australia. */
const DATE_NUMERIC = /\b(\d{1,2})[/.-](\d{1,2})[/.-](\d{2,4})\b/;
const DATE_YEAR_FIRST = /\b(20\d{2})[/.-](\d{1,2})[/.-](\d{1,2})\b/;
/** A time, a price or another day after the month is no year: "18 Dec, 10:12", "18 Dec - 17 Jan". */
const DATE_DAY_MONTH =
  /(?<!\d)(\d{1,2})(?:st|nd|rd|th)?(?:\s+of)?[\s./-]*(jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sept?(?:ember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)(?![a-z])\.?[\s./,'’-]*(\d{4}|\d{2})\b(?![:.]\d|,\s*20\d\d|\s*(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec))/i;
const DATE_MONTH_DAY =
  /\b(jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*\.?\s+(\d{1,2})(?:,?\s+|,(?=\d{4}))(\d{2,4})\b(?![:.]\d|,\d\d\b)/i;
const DATES = [
  { pattern: DATE_YEAR_FIRST, day: 3, month: 2, year: 1 },
  { pattern: DATE_NUMERIC, day: 1, month: 2, year: 3 },
  { pattern: DATE_DAY_MONTH, day: 1, month: 2, year: 3 },
  { pattern: DATE_MONTH_DAY, day: 2, month: 1, year: 3 },
];
/** In "83/12/2026" the 8 was a 0: no day or month begins with such a digit. */
const LIKE_ZERO = /^[68](?=\d$)/;
/** "09-0ct-2026" */
const ZERO_CT = /\b0(?=ct\b)/i;
/**
 * Said of the day that follows: until when goods may be returned or rent is paid, or when the next bill comes. In "Till 4"
 * it is something else. Only deadlines are at "11:59pm on" a day.
 */
const OTHER_DAY =
  /\b(?:until|till|next|valid|ends?|ending|expir(?:y|es?|ed|ing)|due|pay\s*by|(?:be (?:debited|charged)|direct debit|charge)\b.*\son)\b(?:\D|\d+(?:[:.]\d\d)?\s*[ap]m)*$|\b(?:to|by|before|after):?\s*$|\b11[:.]59\s*pm on\s*$/i;
const SHORT_MONTH = `(?:${SHORT_MONTHS.join('|')})`;
/** "28 Nov" */
export const SHORT_DAY = `\\d{1,2} ${SHORT_MONTH}`;
const DAY = String.raw`\d{1,2}(?:[/.-]\d{1,2}(?:[/.-]\d{2,4})?|\s*${SHORT_MONTH}[a-z]*(?:\s\d{2,4})?)`;
/** Behind the day with which a period begins. */
const TO_DAY = String.raw`\s*(?:to|until|[-–—→»>]+)\s*(?:[a-z]{3,9}\W+)?${DAY}`;
const PERIOD = new RegExp(`^${TO_DAY}`, 'i');
/** "1 Oct - 31 Dec", "5 Jul - 4 Oct, 44 kL at $2.83" */
const ONLY_PERIOD = new RegExp(`^${DAY}${TO_DAY}(?:,?\\s\\d[\\d.,]*\\s?(?:days|k?wh|k?l|mj)\\b.*)?$`, 'i');
/** Said of the day of a bill or an order, which has others too. */
const ISSUED = /\b(?:issued?|booked|ordered|placed|(?:bill|invoice) date)\b\D*\d/i;
/** "Pay by  Bill date" above "24 Nov 26  9 Nov 26": the last date is the last heading's. */
const ISSUED_BELOW = /\b(?:issued?|(?:issue|bill|invoice) date)\W*$/i;
const DUE_BELOW = /^(?:payment\s*)?(?:due(?:\s*date)?|pay\s*by)\W*$/i;
const TIME_OF_DAY = /\b(\d{1,2}):(\d{2})(?::\d{2})?\s*(am|pm)?\b/i;

/** The day of issue, else the latest that is not to come, with its time when one is printed. */
export function extractPurchaseMoment(
  rows: readonly string[],
  today = todayStr(),
): Pick<ReceiptParse, 'purchaseDate' | 'purchaseTime'> {
  const dated = rows.flatMap((row, index) => {
    const above = rows[index - 1] ?? '';
    const date = dateIn(row);
    if (!date || DUE_BELOW.test(above)) return [];
    const isHeaded = ISSUED_BELOW.test(above);
    return [
      {
        date: (isHeaded && lastDateIn(row)) || date,
        time: clockTime(row),
        isIssue: isHeaded || ISSUED.test(row),
      },
    ];
  });
  const issued = dated.filter(({ isIssue }) => isIssue);
  const latest = (issued.length > 0 ? issued : dated)
    .filter(({ date }) => date <= today)
    .reduce<PurchaseMoment<string> | null>((best, row) => (best && best.date >= row.date ? best : row), null);
  const chosen = latest ?? dated[0];
  if (!chosen) return { purchaseDate: null, purchaseTime: null };
  const sameDay = dated.find(({ date, time }) => date === chosen.date && time);
  return { purchaseDate: chosen.date, purchaseTime: chosen.time ?? sameDay?.time ?? firstTime(rows) };
}

/** Whether a text tells only for how long something was used, and how much of it. */
export const isPeriod = (text: string): boolean => ONLY_PERIOD.test(text);

export const hasDate = (text: string): boolean => dateIn(text) !== null;

/** "2:05 pm" → "14:05" */
export function clockTime(text: string): string | null {
  const [, hours, minutes = '', half] = TIME_OF_DAY.exec(text) ?? [];
  if (!hours) return null;
  const printed = Number(hours);
  const isAfternoon = /pm/i.test(half ?? '') && printed < 12;
  const isMidnight = /am/i.test(half ?? '') && printed === 12;
  const hour = isMidnight ? 0 : printed + (isAfternoon ? 12 : 0);
  return hour > 23 || Number(minutes) > 59 ? null : `${twoDigits(hour)}:${minutes}`;
}

export function firstTime(texts: readonly string[]): string | null {
  for (const text of texts) {
    const time = clockTime(text);
    if (time) return time;
  }
  return null;
}

export const monthNumber = (word: string): number =>
  SHORT_MONTHS.findIndex((month) => month.toLowerCase() === word.slice(0, 3).toLowerCase()) + 1;

/** Null for a day that the calendar doesn't have. */
export function calendarDay(year: number, month: number, day: number): string | null {
  const date = new Date(Date.UTC(year, month - 1, day));
  const isReal = date.getUTCMonth() === month - 1 && date.getUTCDate() === day;
  return isReal ? `${year}-${twoDigits(month)}-${twoDigits(day)}` : null;
}

const dateIn = (row: string): string | null => firstDate(row)?.date ?? null;

/** The first thing like a date in a row, which is null when it tells another day, and what stands behind it. */
function firstDate(printed: string): { date: string | null; rest: string } | null {
  const row = printed.replace(ZERO_CT, 'O');
  for (const { pattern, day, month, year } of DATES) {
    const found = pattern.exec(row);
    if (!found) continue;
    const rest = row.slice(found.index + found[0].length);
    const isOther = OTHER_DAY.test(row.slice(0, found.index)) || PERIOD.test(rest);
    const part = (at: number) => found[at]?.replace(LIKE_ZERO, '0') ?? '';
    const date = printedDay(part(day), Number(part(month)) || monthNumber(part(month)), part(year));
    return { date: isOther ? null : date, rest };
  }
  return null;
}

function lastDateIn(row: string): string | null {
  const first = firstDate(row);
  return first && (lastDateIn(first.rest) ?? first.date);
}

function printedDay(day = '', month: number, printedYear = ''): string | null {
  // A zero with a stroke reads "2826" or "2626", and a two "7026".
  const year = printedYear.replace(/^[27]\d(?=\d\d$)|^(?=\d\d$)/, '20');
  return /^20\d\d$/.test(year) ? calendarDay(Number(year), month, Number(day)) : null;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

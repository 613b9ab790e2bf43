import { SHORT_MONTHS } from './month-names';
import { twoDigits } from './text';

/** Calendar days travel as texts like "2025-03-05", months as "2025-03": they sort and compare as they stand. */

/** The local day of a moment. */
export function dateStr(date: Date): string {
  return `${monthText(date)}-${twoDigits(date.getDate())}`;
}

export function todayStr(now = new Date()): string {
  return dateStr(now);
}

/** The local month that it is now. */
export function currentMonth(): string {
  return monthText(new Date());
}

/** The day that lies `days` after (before, when negative) the given one. */
export function addDays(day: string, days: number): string {
  const [year, month, date] = fields(day);
  // At noon no change of the clocks can push the result into a neighbouring day.
  return dateStr(new Date(year, month - 1, date + days, 12));
}

/** "Today" or "Yesterday"; null for any other day, which each place writes in its own way. */
export function recentDay(day: string, today = todayStr()): string | null {
  if (day === today) return 'Today';
  return day === addDays(today, -1) ? 'Yesterday' : null;
}

export const DAY_MS = 86_400_000;

/** Calendar days from one day to another, negative when that lies before. */
export const daysBetween = (from: string, to: string): number =>
  // Bare days are read as UTC, which has no changes of the clocks.
  Math.round((Date.parse(to) - Date.parse(from)) / DAY_MS);

/** Weekdays count from Monday, 0, to Sunday, 6. */
export const WEEKDAYS = [
  'Monday',
  'Tuesday',
  'Wednesday',
  'Thursday',
  'Friday',
  'Saturday',
  'Sunday',
] as const;
export const WEEKDAY_SHORT = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'] as const;

export const weekdayOf = (day: string): number => (new Date(day).getUTCDay() + 6) % 7;

/** "5 Sep", in fixed words; takes a timestamp's text too. */
export function shortDate(day: string): string {
  const [, month = '', date = ''] = day.slice(0, 10).split('-');
  return `${Number(date)} ${SHORT_MONTHS[Number(month) - 1] ?? month}`;
}

/** "Fri 5 Sep" */
export const weekdayAndDate = (day: string): string => `${WEEKDAY_SHORT[weekdayOf(day)]} ${shortDate(day)}`;

/** "5 Sept", as the phone abbreviates months, for a moment in its time zone. */
export const shortDateOnPhone = (at: string | Date): string =>
  new Date(at).toLocaleDateString('en-AU', { day: 'numeric', month: 'short' });

/** "Sun, 5 Jan" */
export const weekdayOnPhone = (at: string | Date): string =>
  new Date(at).toLocaleDateString('en-AU', { weekday: 'short', day: 'numeric', month: 'short' });

/** "Sun, 5 Jan 2025" */
export const fullDayOnPhone = (at: string | Date): string =>
  new Date(at).toLocaleDateString('en-AU', {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    year: 'numeric',
  });

/** "Jan 2025" */
export const monthOnPhone = (at: string | Date): string =>
  new Date(at).toLocaleDateString('en-AU', { month: 'short', year: 'numeric' });

/** "3:04 pm", likewise. */
export const timeOnPhone = (at: string | Date): string =>
  new Date(at).toLocaleTimeString('en-AU', { hour: 'numeric', minute: '2-digit' });

/** "5 Mar 2025" */
export function prettyDate(day: string): string {
  return format(day, { day: 'numeric', month: 'short', year: 'numeric' });
}

/** "March 2025", for a month or for a day in it. */
export function monthLabel(month: string): string {
  const [year, number] = fields(month);
  return format(`${year}-${number}-1`, { month: 'long', year: 'numeric' });
}

/** The length of a month, given as such or by a day in it. */
export function daysInMonth(month: string): number {
  const [year, number] = fields(month);
  return new Date(year, number, 0, 12).getDate();
}

const formats = new Map<string, Intl.DateTimeFormat>();

/** A day in the words of the app's locale; kept formatters make long lists quick. */
function format(day: string, options: Intl.DateTimeFormatOptions): string {
  const key = JSON.stringify(options);
  let formatter = formats.get(key);
  if (!formatter) {
    // A kept formatter also keeps its time zone, and the phone may travel: days are printed in UTC from UTC.
    formatter = new Intl.DateTimeFormat('en-AU', { ...options, timeZone: 'UTC' });
    formats.set(key, formatter);
  }
  const [year, month, date] = fields(day);
  return formatter.format(new Date(Date.UTC(year, month - 1, date)));
}

function fields(text: string): [year: number, month: number, day: number] {
  const [year = Number.NaN, month = Number.NaN, day = 1] = text.split('-').map(Number);
  return [year, month, day];
}

function monthText(date: Date): string {
  return `${String(date.getFullYear()).padStart(4, '0')}-${twoDigits(date.getMonth() + 1)}`;
}

import { shortDate, weekdayAndDate } from '@/money/dates';
import { inclusiveDays } from '@/money/days-away';
import { listed, plural, sentence } from '@/money/text';
import { pickerDateLabel } from '@/ui/days/day-chips';

// What the dates and guests of a trip in the making read like.

/** Both ends are days of the trip; null while the end is open. */
export const tripDayCount = (start: string, end: string | null) => (end ? inclusiveDays(start, end) : null);

export const dayCountLabel = (days: number) => plural(days, 'day');

export const fromCellLabel = (start: string, today: string) =>
  start === today ? 'Today' : pickerDateLabel(start, today);

export const untilCellLabel = (end: string | null, today: string) => end && pickerDateLabel(end, today);

/** "Fri 7 – Sun 9 Mar": says no more of either day than the other leaves open. */
export function stampDates(start: string, end: string | null, today: string): string {
  if (!end) return `From ${pickerDateLabel(start, today)}`;
  if (end === start) return pickerDateLabel(start, today);
  const [startYear, endYear] = [start.slice(0, 4), end.slice(0, 4)];
  if (startYear !== endYear)
    return `${weekdayAndDate(start)} ${startYear} – ${weekdayAndDate(end)} ${endYear}`;
  const sameMonth = start.slice(0, 7) === end.slice(0, 7);
  const from = sameMonth ? weekdayAndDate(start).replace(/ \w+$/, '') : weekdayAndDate(start);
  return `${from} – ${pickerDateLabel(end, today)}`;
}

/** The dates are still those that every new trip begins with. */
export const datesUntouched = (start: string, end: string | null, today: string) => start === today && !end;

export function postmark(day: string): { day: string; year: string } {
  return { day: shortDate(day).toUpperCase(), year: day.slice(0, 4) };
}

export const goingLine = (invited: number) => (invited ? `You + ${invited} invited` : 'Just you so far');

export const whoLabel = (invited: number) => (invited ? `${invited} invited` : 'Your friends on Hovi');

export const startLabel = (invited: number) => (invited ? `Start trip and invite ${invited}` : 'Start trip');

/** Names those who could not be invited, unless nobody could. */
export function failedInvitesNotice(names: readonly string[], invited: number): string | null {
  if (!names.length) return null;
  if (names.length === invited && invited > 1) return 'Couldn’t send the invites. Try again from the trip.';
  return `${sentence(`Couldn’t invite ${listed(names, 'or')}`)} Try again from the trip.`;
}

import { addDays, daysInMonth } from '@/money/dates';
import { inclusiveDays } from '@/money/days-away';
import { twoDigits } from '@/money/text';

/** The longest time that one bill may be for, and how far ahead it may reach. */
export const PERIOD_MAX_MONTHS = 12;

/** The same day of a later month, or that month's last one. */
export function addMonths(day: string, months: number): string {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number);
  const count = year * 12 + (month - 1) + months;
  const target = `${Math.floor(count / 12)}-${twoDigits((count % 12) + 1)}`;
  return `${target}-${twoDigits(Math.min(date, daysInMonth(target)))}`;
}

export const latestPeriodDay = (today: string) => addMonths(today, PERIOD_MAX_MONTHS);

export const latestPeriodEnd = (start: string, today: string) =>
  earlier(addDays(addMonths(start, PERIOD_MAX_MONTHS), -1), latestPeriodDay(today));

/** The last day to go with a new first day. */
export const periodEndFor = (start: string, end: string, today: string) =>
  end < start ? start : earlier(end, latestPeriodEnd(start, today));

/** How many days of the period are still to come. */
export function daysAhead(start: string, end: string, today: string): number {
  if (end <= today) return 0;
  const tomorrow = addDays(today, 1);
  return inclusiveDays(start > tomorrow ? start : tomorrow, end);
}

const earlier = (a: string, b: string) => (a < b ? a : b);

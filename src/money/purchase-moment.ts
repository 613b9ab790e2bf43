/** When something was paid: a day, and the time of day when it is known. Both are local and compare as texts. */

import { dateStr, todayStr } from './dates';
import { twoDigits } from './text';

export type PurchaseMoment<Day extends string | null = string | null> = {
  /** "2025-03-05"; null: no usable day. */
  date: Day;
  /** "13:05"; null: not known. */
  time: string | null;
};

export const nowMoment = (now = new Date()): PurchaseMoment<string> & { time: string } => ({
  date: dateStr(now),
  time: timeOf(now),
});

/** Takes the future out: a day to come makes the whole moment unusable, a time to come is dropped. */
export function guardMoment(
  date: string | null | undefined,
  time: string | null | undefined,
  today = todayStr(),
  now = nowMoment().time,
): PurchaseMoment {
  if (!date || date > today) return { date: null, time: null };
  return { date, time: !time || (date === today && time > now) ? null : time };
}

/** What the backend stores beside the day: the instant, when there is a time. */
export function purchaseIso({ date, time }: PurchaseMoment): string | null {
  return date && time ? new Date(`${date}T${time}:00`).toISOString() : null;
}

/** Reads a stored moment back. Midnight stands for a day without a time. */
export function momentOf(
  expenseDate: string,
  purchasedAt: string | null | undefined,
): PurchaseMoment<string> {
  const at = new Date(purchasedAt ?? Number.NaN);
  const known = !Number.isNaN(at.getTime()) && dateStr(at) === expenseDate && timeOf(at) !== '00:00';
  return { date: expenseDate, time: known ? timeOf(at) : null };
}

/** The moment as a picker takes it: noon without a time. */
export const momentPickerDate = ({ date, time }: PurchaseMoment): Date =>
  new Date(`${date ?? todayStr()}T${time ?? '12:00'}:00`);

/** "1:05 pm" */
export function timeLabel(time: string): string {
  const [hour = 0, minute = 0] = time.split(':').map(Number);
  return `${hour % 12 || 12}:${twoDigits(minute)} ${hour < 12 ? 'am' : 'pm'}`;
}

/** "13:05" */
export const timeOf = (at: Date) => `${twoDigits(at.getHours())}:${twoDigits(at.getMinutes())}`;

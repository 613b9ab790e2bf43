import { fullDayOnPhone, shortDateOnPhone } from '@/money/dates';
import { plural } from '@/money/text';

type Moment = string | Date;

/** A day of the calendar as a moment of the phone's time. */
export const startOf = (day: string) => new Date(`${day}T00:00:00`);

/** "3:04 pm" */
export const historyTime = (at: Moment) =>
  new Date(at).toLocaleTimeString('en-AU', { hour: 'numeric', minute: '2-digit', hour12: true });

/** "5 Jan, 3:04 pm" */
export const shortWhen = (at: Moment) => `${shortDateOnPhone(at)}, ${historyTime(at)}`;

/** "Sun, 5 Jan 2025 · 3:04 pm" */
export const longWhen = (at: Moment) =>
  // Not every phone puts a comma after the weekday.
  `${fullDayOnPhone(at).replace(/,? (?=\d)/, ', ')} · ${historyTime(at)}`;

export const changeCount = (count: number) => plural(count, 'change');
export const editCount = (count: number) => plural(count, 'edit');

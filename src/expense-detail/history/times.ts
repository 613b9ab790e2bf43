/*
 * Words timestamps and counts for the history, with Australian date formatting in the device's own
 * time zone.
 */
import { plural } from '@/money/text';

const clock: Intl.DateTimeFormatOptions = { hour: 'numeric', minute: '2-digit', hour12: true };

/** "3:04 pm" */
export const historyTime = (timestamp: string) => new Date(timestamp).toLocaleTimeString('en-AU', clock);

/** "5 Jan, 3:04 pm" */
export const shortWhen = (timestamp: string) =>
  `${dayOf(timestamp, { day: 'numeric', month: 'short' })}, ${historyTime(timestamp)}`;

/** "Sun, 5 Jan 2025 · 3:04 pm" */
export function longWhen(timestamp: string): string {
  // The pattern matches the first space before a digit, with or without a comma, and replaces it
  // once: “Sun 5 Jan 2025” and “Sun, 5 Jan 2025” both become “Sun, 5 Jan 2025”.
  const day = dayOf(timestamp, { weekday: 'short', day: 'numeric', month: 'short', year: 'numeric' });
  // Not every phone puts a comma after the weekday.
  return `${day.replace(/,? (?=\d)/, ', ')} · ${historyTime(timestamp)}`;
}

export const changeCount = (count: number) => plural(count, 'change');
export const editCount = (count: number) => plural(count, 'edit');

const dayOf = (timestamp: string, options: Intl.DateTimeFormatOptions) =>
  new Date(timestamp).toLocaleDateString('en-AU', options);

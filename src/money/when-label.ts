import { dateStr } from './dates';
import { shortDate } from './settle-labels';

/** "today, 3:05" or "5 Mar, 12:07"; an empty text for a time that is missing or unreadable. */
export function whenLabel(timestamp: string | null | undefined, now = new Date()): string {
  const at = new Date(timestamp ?? Number.NaN);
  if (Number.isNaN(at.getTime())) return '';
  const day = dateStr(at) === dateStr(now) ? 'today' : shortDate(dateStr(at));
  return `${day}, ${at.getHours() % 12 || 12}:${String(at.getMinutes()).padStart(2, '0')}`;
}

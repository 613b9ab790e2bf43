import { dateStr, shortDate } from './dates';
import { twoDigits } from './text';

/** "today, 3:05" or "5 Mar, 12:07"; an empty text for a time that is missing or unreadable. */
export function whenLabel(timestamp: string | null | undefined, now = new Date()): string {
  const at = new Date(timestamp ?? Number.NaN);
  if (Number.isNaN(at.getTime())) return '';
  const day = dateStr(at) === dateStr(now) ? 'today' : shortDate(dateStr(at));
  return `${day}, ${at.getHours() % 12 || 12}:${twoDigits(at.getMinutes())}`;
}

/** "just now", "5m ago", "3h ago", then the day: how long ago something was posted. */
export function alertWhenLabel(timestamp: string, now = new Date()): string {
  const at = new Date(timestamp);
  const minutes = Math.floor((now.getTime() - at.getTime()) / 60_000);
  if (minutes < 1) return 'just now';
  if (minutes < 60) return `${minutes}m ago`;
  return minutes < 1440 ? `${Math.floor(minutes / 60)}h ago` : shortDate(dateStr(at));
}

import type { Row } from '@/database';
import {
  DAY_MS,
  dateStr,
  daysBetween,
  shortDate,
  timeOnPhone,
  weekdayAndDate,
  weekdayOnPhone,
} from '@/money/dates';
import { nowMoment, timeLabel } from '@/money/purchase-moment';
import { plural } from '@/money/text';

/** A short message of one member to the whole house. It ends at `expires_at`, or stays until somebody removes it. */
export type HouseAlertRecord = Row<'house_alerts'> & {
  views?: Pick<Row<'house_alert_views'>, 'user_id' | 'seen_at'>[];
  reactions?: Pick<Row<'house_alert_reactions'>, 'user_id' | 'emoji'>[];
};

/** In the order in which they are offered. Reactions are compared as exact texts. */
export const ALERT_REACTIONS = ['👍', '✅', '😮', '❤️', '😂', '🙏'] as const;
/** How long an alert is shown when its sender does not say. */
export const DEFAULT_ALERT_DAYS = 3;

export const isAlertExpired = ({ expires_at }: Pick<HouseAlertRecord, 'expires_at'>, now = Date.now()) =>
  expires_at !== null && Date.parse(expires_at) <= now;

export const isAlertUnread = ({ sender, views }: HouseAlertRecord, userId: string) =>
  sender !== userId && !views?.some(({ user_id }) => user_id === userId);

export const myReaction = ({ reactions }: HouseAlertRecord, userId: string): string | null =>
  reactions?.find(({ user_id }) => user_id === userId)?.emoji ?? null;

/** The most frequent first. */
export function reactionCounts({ reactions = [] }: HouseAlertRecord): { emoji: string; count: number }[] {
  const counts = new Map<string, number>();
  for (const { emoji } of reactions) counts.set(emoji, (counts.get(emoji) ?? 0) + 1);
  return [...counts].map(([emoji, count]) => ({ emoji, count })).sort((a, b) => b.count - a.count);
}

/** Of the present members; the sender does not count. */
export function alertSeenCount({ sender, views = [] }: HouseAlertRecord, memberIds: readonly string[]) {
  const counted = new Set(memberIds.filter((id) => id !== sender));
  const seen = new Set(views.map(({ user_id }) => user_id).filter((id) => counted.has(id)));
  return { seen: seen.size, total: counted.size };
}

export const alertExpiryFrom = (days: number, now = Date.now()) =>
  new Date(now + days * DAY_MS).toISOString();

/** The alert is live through the whole of its last day, as the sender's phone counts it. */
export const alertExpiryFromDate = (day: string) => new Date(`${day}T23:59:59.999`).toISOString();

/** "Fri 5 Jan". */
export const alertEndDateLabel = (instant: string): string => weekdayAndDate(dateStr(new Date(instant)));

/** "Ends tomorrow", "Ended 5 Jan"; null for an alert without an end. */
export function alertEndsLabel(expiresAt: string | null, now = new Date()): string | null {
  if (expiresAt === null) return null;
  const end = new Date(expiresAt);
  if (end <= now) return `Ended ${shortDate(dateStr(end))}`;
  const days = daysBetween(dateStr(now), dateStr(end));
  if (days <= 0) return 'Ends today';
  return days === 1 ? 'Ends tomorrow' : `Ends in ${days} days`;
}

/** "12 minutes ago", "at 9:05 am yesterday", "on Mon 3 Feb". */
export function alertPostedLabel(instant: string, now = new Date()): string {
  const at = new Date(instant);
  const minutes = Math.floor((now.getTime() - at.getTime()) / 60_000);
  if (minutes < 1) return 'a moment ago';
  if (minutes < 60) return `${plural(minutes, 'minute')} ago`;
  const clock = timeLabel(nowMoment(at).time);
  const days = daysBetween(dateStr(at), dateStr(now));
  if (days === 0) return `at ${clock} today`;
  return days === 1 ? `at ${clock} yesterday` : `on ${alertEndDateLabel(instant)}`;
}

/** How long a live alert stays up. */
export function alertShownUntilLabel(alert: Pick<HouseAlertRecord, 'expires_at'>, now = new Date()): string {
  if (isAlertExpired(alert, now.getTime())) return 'No longer shown';
  if (alert.expires_at === null) return 'Shown until someone removes it';
  const end = new Date(alert.expires_at);
  const days = daysBetween(dateStr(now), dateStr(end));
  if (days === 0) return `Shown until ${timeOnPhone(end)} today`;
  if (days === 1) return `Shown until ${timeOnPhone(end)} tomorrow`;
  return `Shown until ${weekdayOnPhone(end)}`;
}

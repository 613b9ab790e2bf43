import { failureWords } from '@/core/problems';
import type { GroupRecord } from '@/core/records';
import { categoryInfo, TRIP_CATEGORIES } from '@/money/categories';
import { dateStr, shortDate, todayStr } from '@/money/dates';
import { inclusiveDays } from '@/money/days-away';
import { TRIP_COVER_KEYS, tripCoverEmoji } from '@/ui/icons/cover-art';
import type { IconName } from '@/ui/icons/icon';

export { TRIP_CATEGORIES };

export const TRIP_COVERS = TRIP_COVER_KEYS;

/** The currencies that a trip may count in, in the order of the picker. */
export const TRIP_CURRENCIES = [
  'AUD',
  'NPR',
  'USD',
  'NZD',
  'GBP',
  'EUR',
  'THB',
  'IDR',
  'JPY',
  'INR',
  'VND',
  'MYR',
  'SGD',
  'FJD',
] as const;

export type TripPhase = 'planning' | 'active' | 'ended';

type Dated = Pick<GroupRecord, 'settings'>;
type Trip = Dated & Pick<GroupRecord, 'status'>;

/** The last day is still a day of the trip. */
const ranOut = ({ settings }: Dated, today: string) =>
  Boolean(settings.end_date && settings.end_date < today);

export function tripPhase(trip: Trip, today = todayStr()): TripPhase {
  if (trip.status !== 'active' || ranOut(trip, today)) return 'ended';
  const { start_date } = trip.settings;
  return start_date && start_date > today ? 'planning' : 'active';
}

export const phaseLabel = (phase: TripPhase) =>
  phase === 'planning' ? 'Coming up' : phase === 'active' ? 'On now' : 'Ended';

export const phaseIcon = (phase: TripPhase): IconName | undefined =>
  phase === 'planning' ? 'calendar-clock-outline' : phase === 'active' ? 'navigation-outline' : undefined;

type TripProgress = {
  /** Days of the whole trip; null while its end is open. */
  total: number | null;
  /** Today's number among them: 1 on the first day, 0 before. */
  elapsed: number;
  remaining: number | null;
  /** From 0 to 1. */
  fraction: number;
};

export function tripProgress(
  { settings, created_at }: Dated & Pick<GroupRecord, 'created_at'>,
  today = todayStr(),
): TripProgress {
  const start = settings.start_date ?? (created_at ? dateStr(new Date(created_at)) : today);
  const day = inclusiveDays(start, today);
  if (!settings.end_date) return { total: null, elapsed: day, remaining: null, fraction: 0 };
  const total = inclusiveDays(start, settings.end_date);
  const elapsed = Math.min(day, total);
  return { total, elapsed, remaining: total - elapsed, fraction: total > 0 ? elapsed / total : 0 };
}

/** "7 Mar – 9 Mar"; a trip of one day names it once. */
export function tripDateLabel({ settings: { start_date, end_date } }: Dated): string {
  if (!start_date) return '';
  if (!end_date) return `From ${shortDate(start_date)}`;
  return [...new Set([start_date, end_date])].map(shortDate).join(' – ');
}

/** Where and when, as far as the trip says. */
export const tripPlaceAndDates = (trip: Dated) =>
  [trip.settings.destination?.trim(), tripDateLabel(trip)].filter(Boolean).join(' · ');

export const tripCover = ({ settings }: Dated) => tripCoverEmoji(settings.cover);

export const categoryLabel = (key: string) => categoryInfo(key, 'trip').label;

export const isOrganiser = (
  trip: Pick<GroupRecord, 'created_by'> | null,
  userId: string | null | undefined,
) => Boolean(userId && trip?.created_by === userId);

export const mayInvite = (trip: Dated & Pick<GroupRecord, 'created_by'>, userId: string | null | undefined) =>
  isOrganiser(trip, userId) || trip.settings.members_can_invite !== false;

export const tripErrorMessage = (error: unknown) => failureWords(error, 'Something went wrong.');

/** What makes an ended trip one that is on: its status, its last day, or both. */
export const reopenPlan = (trip: Trip, today = todayStr()) => ({
  reopen: trip.status !== 'active',
  endDate: ranOut(trip, today) ? today : null,
});

import type { GroupRecord } from '@/core/records';
import { daysBetween, todayStr } from '@/money/dates';
import { tripPhase, tripProgress } from '../model/trip-rules';

type RingCopy = {
  progress: number;
  /** The figure in the ring. */
  label: string;
  /** Below it. */
  sub: string;
  /** Under the ring. */
  aside?: string;
};

/** Negative for a day that is over. */
const daysUntil = (day: string) => daysBetween(todayStr(), day);

const days = (count: number) => (count === 1 ? 'DAY' : 'DAYS');

/** What the day ring of a trip says today. */
export function ringCopy(trip: GroupRecord): RingCopy {
  const phase = tripPhase(trip);
  const { total, elapsed, remaining, fraction } = tripProgress(trip);
  if (phase === 'planning') {
    const toGo = Math.max(1, daysUntil(trip.settings.start_date ?? todayStr()));
    return { progress: 0, label: `${toGo}`, sub: days(toGo) };
  }
  if (phase === 'ended') {
    const lasted = total || elapsed;
    return { progress: 1, label: `${lasted}`, sub: days(lasted), aside: 'Trip over' };
  }
  if (total === null) return { progress: 0, label: `${elapsed}`, sub: 'DAY', aside: 'No end date yet' };
  return {
    progress: fraction,
    label: `${elapsed}`,
    sub: `OF ${total}`,
    aside: !remaining ? 'Last day' : remaining === 1 ? '1 day left' : `${remaining} days left`,
  };
}

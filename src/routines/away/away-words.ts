import type { GroupMemberRecord } from '@/core/records';
import { addDays, prettyDate, shortDate } from '@/money/dates';
import { awayDaysSoFar, inclusiveDays } from '@/money/days-away';
import type { AbsenceRange } from '@/money/resplit-by-days';
import { plural } from '@/money/text';

export type AwayDays = Pick<AbsenceRange, 'away_start' | 'away_end'>;

/** How long before somebody moved in their time away may begin: as long as one bill may be for, a leap year. */
const DAYS_BEFORE_JOINING = 366;

/** The first day that can be logged for the person. */
export const earliestStart = (member: GroupMemberRecord | undefined): string | undefined =>
  member && addDays(member.joined_at.slice(0, 10), -DAYS_BEFORE_JOINING);

/** Why the last day can't be taken; null when it can. */
export const endError = ({ away_start, away_end }: AwayDays): string | null =>
  away_end !== null && away_end < away_start ? `Pick a day on or after ${prettyDate(away_start)}` : null;

export const logTitle = ({ away_start, away_end }: AwayDays): string =>
  away_end === null ? 'Log absence' : `Log ${plural(inclusiveDays(away_start, away_end), 'day')} away`;

/** "you’re away", "Ben was away", "Ben will be away" */
export function awaySentence({ away_start, away_end }: AwayDays, today: string, name: string | null): string {
  if (away_end !== null && away_end < today) return name === null ? 'you were away' : `${name} was away`;
  if (away_start > today) return name === null ? 'you’ll be away' : `${name} will be away`;
  return name === null ? 'you’re away' : `${name}’s away`;
}

/** The days of an absence; of an open one, those up to today. */
export const daysAway = ({ away_start, away_end }: AwayDays, today: string): number =>
  away_end === null ? awayDaysSoFar(away_start, today) : inclusiveDays(away_start, away_end);

/** "From 3 Mar · 2 days so far", "3 – 5 Mar", "30 Nov – 1 Dec 2025" */
export function awayCaption(days: AwayDays, today: string): string {
  const { away_start: start, away_end: end } = days;
  const year = today.slice(0, 4);
  if (end === null) {
    const soFar = start > today ? '' : ` · ${plural(daysAway(days, today), 'day')} so far`;
    return `From ${dayText(start, year)}${soFar}`;
  }
  if (start === end) return dayText(end, year);
  if (start.slice(0, 4) !== end.slice(0, 4)) return `${dayText(start)} – ${dayText(end)}`;
  const from = start.slice(0, 7) === end.slice(0, 7) ? String(Number(start.slice(8))) : dayText(start, start);
  return `${from} – ${dayText(end, year)}`;
}

/** "3 Mar", with its year unless that is the given one's. */
function dayText(day: string, withoutYear = ''): string {
  const year = day.slice(0, 4);
  return year === withoutYear.slice(0, 4) ? shortDate(day) : `${shortDate(day)} ${year}`;
}

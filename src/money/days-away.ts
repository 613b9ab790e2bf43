import { addDays, daysBetween } from './dates';

/** Calendar days, both ends counted in; without an end the person is still away. */
export type AwayRange = { start: string; end: string | null };
export type Period = { start: string; end: string };

/** How many days there are from one to the other, both counted in. */
export function inclusiveDays(from: string, to: string): number {
  return Math.max(0, daysBetween(from, to) + 1);
}

/** Counts each day once, however many absences cover it. */
export function daysAwayWithinPeriod(period: Period, ranges: readonly AwayRange[]): number {
  const clipped = ranges
    .map((range) => ({
      start: later(range.start, period.start),
      end: range.end === null ? period.end : earlier(range.end, period.end),
    }))
    .filter((range) => range.start <= range.end)
    .sort((a, b) => (a.start < b.start ? -1 : a.start > b.start ? 1 : 0));
  let days = 0;
  let countedThrough = '';
  for (const { start, end } of clipped) {
    if (end <= countedThrough) continue;
    days += inclusiveDays(countedThrough ? later(start, addDays(countedThrough, 1)) : start, end);
    countedThrough = end;
  }
  return days;
}

/** The backend's filter for absences that end on or after a day, or have not ended. */
export function awayEndsOnOrAfter(day: string): string {
  return `away_end.is.null,away_end.gte.${day}`;
}

/** How much of an absence lies in time that is already settled and therefore stays as it is. */
export function settledPart(range: AwayRange, lastSettledDay: string | null): null | 'prefix' | 'all' {
  if (!lastSettledDay || range.start > lastSettledDay) return null;
  return range.end && range.end <= lastSettledDay ? 'all' : 'prefix';
}

export function awayDaysSoFar(start: string, today: string): number {
  return inclusiveDays(start, today);
}

/** The last day away of someone who is back today: today is a day at home, but no absence ends before it starts. */
export function backTodayEnd(start: string, today: string): string {
  return later(start, addDays(today, -1));
}

function earlier(a: string, b: string): string {
  return a < b ? a : b;
}

function later(a: string, b: string): string {
  return a < b ? b : a;
}

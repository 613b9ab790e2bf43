/*
 * Puts a roster's state into the short lines of the board. `rosterCaption` goes from the most
 * settled fact to the least: a mark that it is done, then whoever is on duty today, then the next
 * duty within a week. Dates come in as day strings and the viewer as an id, so the same input
 * gives the same words whatever the clock says.
 */
import { addDays, daysBetween, shortDate, WEEKDAY_SHORT, WEEKDAYS, weekdayOf } from '@/money/dates';
import type { RosterCompletionRecord, RosterRecord } from './roster-data';
import { cadenceLabel, onDuty, periodEnd, rotationPeriod, turnLabel } from './roster-dates';

/**
 * Seven days reach each weekday once, today's own included, so a fixed day of any member is found.
 */
const DAYS_LOOKED_AHEAD = 7;

/** Which duty a mark for today stands for: that of the day, or that of the turn. */
export const currentPeriod = (roster: RosterRecord, today: string): number =>
  roster.mode === 'weekdays' ? daysBetween('1970-01-01', today) : rotationPeriod(roster, today);

/** How a roster is shared: "Weekly rotation" */
export const modeLabel = ({ mode, cadence }: RosterRecord): string =>
  mode === 'weekdays' ? 'Fixed days' : `${cadenceLabel(cadence)} rotation`;

type Board = {
  today: string;
  memberIds: readonly string[];
  viewerId: string;
  firstNameOf: (userId: string) => string;
};

/** The line under a roster's name on the board. */
export function rosterCaption(
  roster: RosterRecord,
  done: RosterCompletionRecord | undefined,
  { today, memberIds, viewerId, firstNameOf }: Board,
): string {
  if (done) return `Done · ${firstNameOf(done.completed_by)}`;
  const names = (ids: readonly string[]) => ids.map(firstNameOf).join(' & ');
  const onToday = onDuty(roster, today, memberIds);
  if (!onToday.length) {
    // Stops at the nearest day with somebody on duty: on a Monday, Ben's Tuesday is found at 1 and
    // reads "Next tomorrow · Ben".
    for (let ahead = 1; ahead <= DAYS_LOOKED_AHEAD; ahead += 1) {
      const day = addDays(today, ahead);
      const next = onDuty(roster, day, memberIds);
      if (next.length) return `Next ${ahead === 1 ? 'tomorrow' : WEEKDAYS[weekdayOf(day)]} · ${names(next)}`;
    }
    return 'No one assigned';
  }

  const turn = turnLabel(roster.mode, roster.cadence);
  const due = dueLabel(roster, today);
  const others = onToday.filter((id) => id !== viewerId);
  const who = !onToday.includes(viewerId)
    ? `${names(others)} · ${turn}`
    : others.length
      ? `Your turn with ${names(others)}`
      : `Your turn ${turn}`;
  return due ? `${who} · ${due}` : who;
}

/** When the present turn ends, for turns of more than a day. */
function dueLabel(roster: RosterRecord, today: string): string | null {
  // Fixed days and daily turns end on the day itself, so a due date would add nothing.
  if (roster.mode === 'weekdays' || roster.cadence === 'daily') return null;
  const end = periodEnd(roster, today);
  if (end === today) return 'due today';
  // Up to six days ahead a weekday name is clear; at seven it would be today's own name, so from
  // there on the date is given.
  return `due ${daysBetween(today, end) <= 6 ? WEEKDAY_SHORT[weekdayOf(end)] : shortDate(end)}`;
}

/** "1 of 2 done · Friday 5 March" */
export function boardSummary(done: number, all: number, today: string): string {
  // Built from its parts, the date is local midnight. Parsed as a whole, the string would mean
  // midnight UTC, which is still the day before in zones west of it. Months count from 0, hence
  // the minus one.
  const [year = 0, month = 1, date = 1] = today.split('-').map(Number);
  const day = new Date(year, month - 1, date).toLocaleDateString('en-AU', { day: 'numeric', month: 'long' });
  return `${done === all ? 'All done' : `${done} of ${all} done`} · ${WEEKDAYS[weekdayOf(today)]} ${day}`;
}

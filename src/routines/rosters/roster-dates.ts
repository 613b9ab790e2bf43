/** Who is on duty when: it follows from a roster's stored fields and the day alone. */
import { addDays, daysBetween, weekdayOf } from '@/money/dates';
import type { Cadence, RosterRecord } from './roster-data';

type CadenceEntry = {
  key: Cadence;
  label: string;
  /** Names the present turn: "Bins is yours this week". */
  turn: string;
  /** How long a turn lasts; a month is as long as the calendar has it. */
  days: number | null;
};

const CADENCES: readonly CadenceEntry[] = [
  { key: 'daily', label: 'Daily', turn: 'today', days: 1 },
  { key: 'every_other_day', label: 'Every other day', turn: 'today & tomorrow', days: 2 },
  { key: 'weekly', label: 'Weekly', turn: 'this week', days: 7 },
  { key: 'fortnightly', label: 'Fortnightly', turn: 'this fortnight', days: 14 },
  { key: 'monthly', label: 'Monthly', turn: 'this month', days: null },
];

const entryOf = (cadence: string) => CADENCES.find(({ key }) => key === cadence);

/** The Monday of the day's week. */
export const mondayOf = (day: string): string => addDays(day, -weekdayOf(day));

type Turns = Pick<RosterRecord, 'cadence' | 'anchor_date'>;

/** Which turn a day belongs to, counted from the anchor; days before it have negative ones. */
export function rotationPeriod({ cadence, anchor_date }: Turns, day: string): number {
  const length = entryOf(cadence)?.days;
  if (length) return Math.floor(daysBetween(anchor_date, day) / length);
  return monthNumber(day) - monthNumber(anchor_date);
}

/** The last day of the turn that a day belongs to. */
export function periodEnd(roster: Turns, day: string): string {
  const length = entryOf(roster.cadence)?.days;
  if (length) return addDays(roster.anchor_date, (rotationPeriod(roster, day) + 1) * length - 1);
  const [year = 0, month = 1] = day.split('-').map(Number);
  return new Date(Date.UTC(year, month, 0)).toISOString().slice(0, 10);
}

const monthNumber = (day: string): number => 12 * Number(day.slice(0, 4)) + Number(day.slice(5, 7));

/** Where the turns of a new roster begin, so that the first person's turn is the present one. */
export function anchorFor(cadence: Cadence, day: string): string {
  if (cadence === 'weekly' || cadence === 'fortnightly') return mondayOf(day);
  return cadence === 'monthly' ? `${day.slice(0, 7)}-01` : day;
}

/** Who is on duty among the house's present members. Turns of people who left go to the others. */
export function onDuty(roster: RosterRecord, day: string, memberIds: readonly string[]): string[] {
  if (roster.mode === 'weekdays') {
    const weekday = weekdayOf(day);
    return Object.entries(roster.weekday_assignments)
      .filter(([id, days]) => memberIds.includes(id) && days?.includes(weekday))
      .map(([id]) => id);
  }
  const people = roster.rotation.filter((id) => memberIds.includes(id));
  // Turns before the anchor count from the end.
  const id = people.at(rotationPeriod(roster, day) % people.length);
  return id ? [id] : [];
}

export const turnLabel = (mode: string, cadence: string): string | undefined =>
  mode === 'weekdays' ? 'today' : entryOf(cadence)?.turn;

export const cadenceLabel = (key: string): string => entryOf(key)?.label ?? key;

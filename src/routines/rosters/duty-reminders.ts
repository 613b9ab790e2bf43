import { addDays, todayStr } from '@/money/dates';
import { namesLine } from '@/money/split-words';
import {
  cancelReminder,
  remindersAllowed,
  scheduledReminders,
  scheduleReminder,
} from '@/platform/local-reminders';
import type { RosterRecord } from './roster-data';
import { onDuty, turnLabel } from './roster-dates';

const CATEGORY = 'roster-duty';
const DAYS_AHEAD = 14;

type Duties = {
  rosters: readonly RosterRecord[];
  userId: string;
  memberIds: readonly string[];
  enabled: boolean;
};

let newest = 0;
let last: Promise<unknown> = Promise.resolve();

/**
 * Reminds the user at nine on each of the next days on which they are on duty, in place of all earlier reminders;
 * answers how many there are. Runs wait for each other, and of those that wait only the newest does anything.
 */
export function scheduleRosterReminders(
  rosters: readonly RosterRecord[],
  userId: string,
  memberIds: readonly string[],
  enabled: boolean,
): Promise<number> {
  newest += 1;
  const run = newest;
  const result = last.then(() => (run === newest ? rebuild({ rosters, userId, memberIds, enabled }) : 0));
  last = result.catch(() => {});
  return result;
}

async function rebuild({ rosters, userId, memberIds, enabled }: Duties): Promise<number> {
  if (!(await remindersAllowed())) return 0;
  const old = (await scheduledReminders()).filter(({ data }) => data.category === CATEGORY);
  await Promise.all(old.map(({ id }) => cancelReminder(id)));
  if (!enabled) return 0;

  const today = todayStr();
  let count = 0;
  for (let ahead = 0; ahead < DAYS_AHEAD; ahead += 1) {
    const day = addDays(today, ahead);
    const mine = rosters.filter((roster) => onDuty(roster, day, memberIds).includes(userId));
    const at = new Date(`${day}T09:00:00`);
    if (!mine.length || at.getTime() <= Date.now()) continue;
    const data = { category: CATEGORY, path: '/roster' };
    await scheduleReminder({ title: "You're on duty", body: dutySentence(mine), data, at });
    count += 1;
  }
  return count;
}

function dutySentence(rosters: readonly RosterRecord[]): string {
  const [first] = rosters;
  if (rosters.length === 1 && first) return `${first.name} is yours ${turnLabel(first.mode, first.cadence)}.`;
  return `${namesLine(rosters.map(({ name }) => name.toLowerCase()))} are yours today.`;
}

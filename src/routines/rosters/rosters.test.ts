/*
 * Checks who is on duty, when a period ends, where a new roster is anchored and which reminders
 * get scheduled. The date tests call plain functions on variations of one weekly roster. The
 * reminder tests replace the phone's module with fakes that work on an in-memory list, and hold
 * the clock still so that the expected days are fixed.
 */
import * as phone from '@/platform/local-reminders';
import { scheduleRosterReminders } from './duty-reminders';
import type { RosterRecord } from './roster-data';
import { anchorFor, onDuty, periodEnd } from './roster-dates';
import { weeklyBins } from './testing';

// Jest lifts this above the imports, so the scheduling code gets the fakes too. They have no
// behaviour until `beforeEach` gives them one.
jest.mock('@/platform/local-reminders', () => ({
  remindersAllowed: jest.fn(),
  scheduledReminders: jest.fn(),
  cancelReminder: jest.fn(),
  scheduleReminder: jest.fn(),
}));

/**
 * The spread is shallow: a changed field replaces the whole value, so a new `rotation` is not
 * merged with the old one.
 */
const roster = (changes: Partial<RosterRecord> = {}): RosterRecord => ({ ...weeklyBins, ...changes });

// Periods are counted from the anchor and wrap round the rotation, backwards as well. 6 April is
// 35 days after 2 March, so period 5, and 5 mod 3 gives the third person, c. The day before the
// anchor is period -1, which is c again. Months go by the calendar: from 15 January, the second
// turn already begins on 1 February.
test.each([
  ['weekly', '2026-03-02', '2026-03-08', 'a', '2026-03-08'],
  ['weekly', '2026-03-02', '2026-03-11', 'b', '2026-03-15'],
  ['weekly', '2026-03-02', '2026-03-01', 'c', '2026-03-01'],
  ['weekly', '2026-03-02', '2026-04-06', 'c', '2026-04-12'],
  ['every_other_day', '2026-03-02', '2026-03-04', 'b', '2026-03-05'],
  ['every_other_day', '2026-03-02', '2026-03-01', 'c', '2026-03-01'],
  ['fortnightly', '2026-03-02', '2026-03-16', 'b', '2026-03-29'],
  ['daily', '2026-03-02', '2026-03-05', 'a', '2026-03-05'],
  ['monthly', '2026-01-15', '2026-02-01', 'b', '2026-02-28'],
  ['monthly', '2028-01-01', '2028-02-10', 'b', '2028-02-29'],
  ['monthly', '2026-01-01', '2025-12-31', 'c', '2025-12-31'],
] as const)('%s turns from %s on: %s is for %s until %s', (cadence, anchor_date, day, who, end) => {
  const turns = roster({ cadence, anchor_date });
  // The members are passed in reverse to show that the rotation sets the order of turns.
  expect(onDuty(turns, day, ['c', 'b', 'a'])).toEqual([who]);
  expect(periodEnd(turns, day)).toBe(end);
});

test('turns and days of people who left', () => {
  // The week from 9 March would be b's; with b gone it falls to c and does not stay empty.
  expect(onDuty(roster(), '2026-03-09', ['a', 'c'])).toEqual(['c']);
  expect(onDuty(roster(), '2026-03-09', ['d'])).toEqual([]);
  // Weekdays count from Monday as 0 to Sunday as 6. 8 March is a Sunday, so both b and a have it,
  // in the order of the assignments and not of the members.
  const days = roster({ mode: 'weekdays', weekday_assignments: { b: [0, 6], a: [6], c: [] } });
  expect(onDuty(days, '2026-03-08', ['a', 'b', 'c'])).toEqual(['b', 'a']);
  expect(onDuty(days, '2026-03-09', ['a', 'c'])).toEqual([]);
});

// A week is anchored on its Monday and a month on its first day, even if the roster is made on the
// last day of either.
test.each([
  ['weekly', '2026-03-08', '2026-03-02'],
  ['monthly', '2026-12-31', '2026-12-01'],
  ['daily', '2026-03-08', '2026-03-08'],
] as const)('a new %s roster of %s begins on %s', (cadence, day, anchor) => {
  expect(anchorFor(cadence, day)).toBe(anchor);
});

describe('reminders', () => {
  // Plays the phone's list of reminders; the fakes below read and change it.
  let scheduled: { id: string; data: Record<string, unknown>; says: string }[];
  const says = () => scheduled.map((reminder) => reminder.says);

  beforeEach(() => {
    // One minute before nine on a Wednesday in a's week, so that today's reminder is still to
    // come.
    jest.useFakeTimers({ now: new Date('2026-03-04T08:59:00'), doNotFake: ['nextTick', 'setImmediate'] });
    // A reminder of another category, which has to survive every run.
    scheduled = [{ id: 'other', data: { category: 'else' }, says: 'Something else' }];
    jest.mocked(phone.remindersAllowed).mockResolvedValue(true);
    jest.mocked(phone.scheduledReminders).mockImplementation(async () => [...scheduled]);
    jest.mocked(phone.cancelReminder).mockImplementation(async (id) => {
      scheduled = scheduled.filter((reminder) => reminder.id !== id);
    });
    jest.mocked(phone.scheduleReminder).mockImplementation(async ({ body, data, at }) => {
      scheduled.push({ id: String(at), data, says: `${at.getDate()} ${at.getHours()}:00 ${body}` });
    });
  });
  afterEach(() => jest.useRealTimers());

  test('one for each day of duty, from today if it is not nine yet', async () => {
    const cooking = roster({ name: 'Cooking', mode: 'weekdays', weekday_assignments: { a: [3] } });
    // Bins gives a the 4th to the 8th, cooking the Thursdays 5 and 12. The 5th is shared and gets
    // one reminder that names both, which makes six.
    expect(await scheduleRosterReminders([cooking, roster()], 'a', ['a', 'b', 'c'], true)).toBe(6);
    expect(says().slice(0, 3)).toEqual([
      'Something else',
      '4 9:00 Bins is yours this week.',
      '5 9:00 cooking and bins are yours today.',
    ]);
    // At nine sharp today's reminder is no longer scheduled, which leaves the 5th to the 8th.
    jest.setSystemTime(new Date('2026-03-04T09:00:00'));
    expect(await scheduleRosterReminders([roster()], 'a', ['a', 'b', 'c'], true)).toBe(4);
    expect(await scheduleRosterReminders([roster()], 'a', ['a', 'b', 'c'], false)).toBe(0);
    expect(says()).toEqual(['Something else']);
  });

  test('runs that overlap leave the reminders of the newest', async () => {
    // All three start before any is awaited, so their cancelling and scheduling could interleave.
    const runs = ['a', 'b', 'c'].map((name) =>
      scheduleRosterReminders([roster({ name, cadence: 'monthly', rotation: ['a'] })], 'a', ['a'], true),
    );
    await Promise.all(runs);
    // Fourteen days of the last run and the unrelated reminder; leftovers of an earlier run would
    // raise the count.
    expect(scheduled).toHaveLength(15);
    expect(says()[1]).toBe('4 9:00 c is yours this month.');
  });
});

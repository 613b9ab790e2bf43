/** The house's chores, for Home: whose they are today, and the phone's reminders of them. */
export { scheduleRosterReminders } from './duty-reminders';
export { fetchRosters, type RosterRecord } from './roster-data';
export { onDuty } from './roster-dates';

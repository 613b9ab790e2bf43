/** The house's chores, for other features: the phone's reminders of them, and who is on duty. */
export type { RosterRecord } from './roster-data';
export { onDuty } from './roster-dates';
export { useDutyReminders } from './use-duty-reminders';

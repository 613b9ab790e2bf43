import type * as phone from './local-reminders';

// A browser shows nothing while its page is closed.
export const remindersAllowed: typeof phone.remindersAllowed = async () => false;
export const scheduledReminders: typeof phone.scheduledReminders = async () => [];
export const cancelReminder: typeof phone.cancelReminder = async () => {};
export const scheduleReminder: typeof phone.scheduleReminder = async () => {};

/*
 * Schedules, lists and cancels the phone's own notifications through expo-notifications.
 * Scheduling hands back no id, so a reminder to be cancelled is first found in the list by its
 * data. Whether the user allows notifications is asked apart, and scheduling doesn't check it.
 */
import * as Notifications from 'expo-notifications';
import { PUSH_CHANNEL } from './push';

/** A notification that the phone shows by itself at its time. */
export type Reminder = { title: string; body: string; data: Record<string, string>; at: Date };

export async function remindersAllowed(): Promise<boolean> {
  return (await Notifications.getPermissionsAsync()).granted;
}

export async function scheduledReminders(): Promise<{ id: string; data: Record<string, unknown> }[]> {
  const scheduled = await Notifications.getAllScheduledNotificationsAsync();
  return scheduled.map(({ identifier, content }) => ({ id: identifier, data: content.data ?? {} }));
}

export const cancelReminder = (id: string): Promise<void> =>
  Notifications.cancelScheduledNotificationAsync(id);

export async function scheduleReminder({ at, ...content }: Reminder): Promise<void> {
  // Android sorts it into this channel; iOS has no channels.
  const trigger = {
    type: Notifications.SchedulableTriggerInputTypes.DATE,
    date: at,
    channelId: PUSH_CHANNEL,
  } as const;
  await Notifications.scheduleNotificationAsync({ content, trigger });
}

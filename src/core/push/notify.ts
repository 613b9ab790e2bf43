import { callFunction } from '@/core/backend/call-function';
import { supabase } from '@/core/backend/client';
import { reportHandled } from '@/core/crash-reports';
import { fireAndForget } from '@/core/fire-and-forget';
import { updateProfile } from '@/core/people/profiles';
import type { NotifyEvent } from '@/core/push-events/events';

/** Tells the backend that something happened that others may want to know of. Nobody waits for it. */
export function notifyHouse({ event, id }: { event: NotifyEvent; id: string }): void {
  fireAndForget(
    () => callFunction('push', { event, id }),
    (error) => reportHandled(error, { area: 'notify', event }),
  );
}

/** Asks the backend to send what waits for the signed-in user. */
export async function drainNotifications(): Promise<void> {
  await callFunction('push', { drain: true }).catch(() => {});
}

/** The id of a user's membership row, which events about members name. */
export async function myMembershipId(groupId: string, userId: string): Promise<string | null> {
  const { data } = await supabase
    .from('house_members')
    .select('id')
    .eq('house_id', groupId)
    .eq('user_id', userId)
    .maybeSingle();
  return data?.id ?? null;
}

/** Tells the others in a group that the user has joined it. Nobody waits for it. */
export function notifyJoined(groupId: string, userId: string): void {
  myMembershipId(groupId, userId).then(
    (membership) => membership && notifyHouse({ event: 'member.joined', id: membership }),
    () => {},
  );
}

export const setNewsPush = (userId: string, on: boolean) => updateProfile(userId, { news_push: on });
export const setFriendsPush = (userId: string, on: boolean) => updateProfile(userId, { friends_push: on });
export const setSocialPush = (userId: string, on: boolean) => updateProfile(userId, { social_push: on });

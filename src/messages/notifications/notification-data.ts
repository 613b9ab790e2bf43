import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';

const memberships = () => supabase.from('house_members');

/** The user's switches, which are the same in all of their groups; null for whoever is in none. */
export async function fetchSwitches(userId: string) {
  const { data } = await memberships()
    .select('id, notification_prefs')
    .eq('user_id', userId)
    .is('left_at', null)
    .limit(1)
    .maybeSingle()
    .throwOnError();
  return data;
}

/** Switches one kind of notification, by any of the user's memberships. */
export async function saveNotificationKind(membershipId: string, kind: string, on: boolean): Promise<void> {
  // All kinds are stored together, and what this phone knows of the others may be old.
  const { data } = await memberships()
    .select('notification_prefs')
    .eq('id', membershipId)
    .single()
    .throwOnError();
  const change = { notification_prefs: { ...data.notification_prefs, [kind]: on } };
  await twice(() => memberships().update(change).eq('id', membershipId).throwOnError());
}

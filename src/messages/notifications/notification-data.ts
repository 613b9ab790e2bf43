import { supabase } from '@/core/backend/client';

const memberships = () => supabase.from('house_members');

/** Switches one kind of notification for a membership of a house. */
export async function saveNotificationKind(membershipId: string, kind: string, on: boolean): Promise<void> {
  // All kinds are stored together, and what this phone knows of the others may be old.
  const { data } = await memberships()
    .select('notification_prefs')
    .eq('id', membershipId)
    .single()
    .throwOnError();
  await memberships()
    .update({ notification_prefs: { ...data.notification_prefs, [kind]: on } })
    .eq('id', membershipId)
    .throwOnError();
}

import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';

const memberships = () => supabase.from('house_members');

/** Switches one kind of notification for a membership of a house. */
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

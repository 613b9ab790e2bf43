import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { isPlaceholder } from '@/core/groups/members';
import type { GroupMemberRecord } from '@/core/records';

/** Only admins may; whoever calls it refreshes the house. */
export async function setHouseRole(
  houseId: string,
  userId: string,
  role: GroupMemberRecord['role'],
): Promise<void> {
  await twice(() =>
    supabase
      .from('house_members')
      .update({ role })
      .eq('house_id', houseId)
      .eq('user_id', userId)
      // Where the rows' rules forbid it, nothing matches: that is a failure.
      .select('user_id')
      .single()
      .throwOnError(),
  );
}

/** Who could run the house after the user has left. */
export const successors = (active: readonly GroupMemberRecord[], userId: string) =>
  active.filter(({ user_id, profile }) => user_id !== userId && !isPlaceholder(profile));

/** Whether the user alone runs a house in which others live: then one of them has to take over. */
export function needsSuccessor(active: readonly GroupMemberRecord[], userId: string): boolean {
  const admins = active.filter(({ role }) => role === 'admin').map(({ user_id }) => user_id);
  return admins.length === 1 && admins[0] === userId && successors(active, userId).length > 0;
}

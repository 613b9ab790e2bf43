import { supabase } from '@/core/backend/client';
import type { GroupMemberRecord } from '@/core/records';
import { otherSide, type SortedFriendships } from './friendships';

/** The members who could become friends: people with an account and nothing yet between them and the user. */
export function suggestFromMembers<Member extends Pick<GroupMemberRecord, 'user_id' | 'left_at' | 'profile'>>(
  members: Member[],
  sorted: SortedFriendships,
  me: string,
): Member[] {
  const known = new Set(
    Object.values(sorted)
      .flat()
      .map((row) => otherSide(row, me)),
  );
  return members.filter(
    ({ user_id, left_at, profile }) =>
      user_id !== me && !left_at && !known.has(user_id) && !profile?.is_placeholder && !profile?.deleted_at,
  );
}

/** How many houses and trips the user shares with each person at present. */
export async function fetchSharedGroupCounts(me: string): Promise<Map<string, number>> {
  const { data } = await supabase
    .from('house_members')
    .select('house_id, user_id')
    .is('left_at', null)
    .throwOnError();
  const rows: Pick<GroupMemberRecord, 'house_id' | 'user_id'>[] = data;
  const mine = new Set(rows.filter(({ user_id }) => user_id === me).map(({ house_id }) => house_id));
  const counts = new Map<string, number>();
  for (const { house_id, user_id } of rows) {
    if (user_id !== me && mine.has(house_id)) counts.set(user_id, (counts.get(user_id) ?? 0) + 1);
  }
  return counts;
}

export function sharedGroupsLabel(count: number | null | undefined): string | null {
  if (!count) return null;
  return count === 1 ? 'In a group with you' : `In ${count} groups with you`;
}

import { allRows } from '@/core/backend/all-rows';
import { supabase } from '@/core/backend/client';
import { withSeatPhotos } from '@/core/photos/seat-photos';
import type { GroupMemberRecord, MemberProfile, MembershipRow } from '@/core/records';
import { nameOrder, textOrder } from '@/money/text';
import { withNames } from './member-names';

export const MEMBER_COLUMNS =
  '*, profile:profiles(id, name, avatar_url, avatar_color, username, is_placeholder, merged_into, deleted_at)';

/** Everybody who is or was in the group, in the order of joining. */
export async function fetchGroupMembers(groupId: string): Promise<GroupMemberRecord[]> {
  const members = await allRows<MembershipRow>((from, to) =>
    supabase
      .from('house_members')
      .select(MEMBER_COLUMNS)
      .eq('house_id', groupId)
      .order('id')
      .range(from, to)
      .throwOnError(),
  );
  return withSeatPhotos(groupId, withNames(inOrderOfJoining(members)));
}

/** Whoever joined at the same moment stands by name, "Seat 3" before "Seat 10". */
export const inOrderOfJoining = (members: MembershipRow[]): MembershipRow[] =>
  [...members].sort(
    (one, other) =>
      textOrder(one.joined_at, other.joined_at) ||
      nameOrder(one.profile?.name ?? '', other.profile?.name ?? '') ||
      textOrder(one.id, other.id),
  );

export const activeMembers = <Member extends Pick<GroupMemberRecord, 'left_at'>>(members: Member[]) =>
  members.filter(({ left_at }) => !left_at);

/** Whether this stands for somebody who is not on Hovi yet; a spot that was taken over no longer does. */
export const isPlaceholder = (
  profile: Partial<Pick<MemberProfile, 'is_placeholder' | 'merged_into'>> | null | undefined,
) => profile?.is_placeholder === true && !profile.merged_into;

/*
 * Looks up a member by user id; when nobody matches, the result is undefined and the admin check
 * false.
 */
import type { GroupMemberRecord } from '@/core/records';

export const memberOf = <Member extends Pick<GroupMemberRecord, 'user_id'>>(
  members: readonly Member[],
  userId: string | null | undefined,
) => members.find((member) => member.user_id === userId);

export const isAdminOf = (members: readonly GroupMemberRecord[], userId: string | null | undefined) =>
  memberOf(members, userId)?.role === 'admin';

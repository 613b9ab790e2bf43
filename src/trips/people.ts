import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import type { GroupMemberRecord } from '@/core/records';

export const NOBODY = 'Someone';

export const memberName = (member: GroupMemberRecord | undefined) => member?.full_name || NOBODY;

/** What an avatar or a list row needs to show a member. */
export const avatarOf = (member: GroupMemberRecord) => ({
  id: member.user_id,
  name: memberName(member),
  imageUrl: memberPhoto(member),
  placeholder: isPlaceholder(member.profile),
});

import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import { housemateName } from '@/core/groups/people';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import type { ConfirmCard } from '@/ui/confirm';

/** What both faces of the housemate menu are given. */
export type MenuProps = {
  house: GroupRecord;
  member: GroupMemberRecord;
  firstName: string;
  /** Stands above the question whether they should go. */
  card: ConfirmCard;
};

/** How a member stands in lists of the house. */
export const housemateAvatar = (member: GroupMemberRecord) => ({
  id: member.user_id,
  name: housemateName(member),
  imageUrl: memberPhoto(member),
  placeholder: isPlaceholder(member.profile),
});

export function housemateCaption({ profile }: GroupMemberRecord): string | undefined {
  if (isPlaceholder(profile)) return 'Not on Hovi yet';
  return profile?.username ? `@${profile.username}` : undefined;
}

/** Admins first, and the viewer first among equals; the others keep their order. */
export function sortHousemates(active: readonly GroupMemberRecord[], viewerId: string): GroupMemberRecord[] {
  const rank = ({ role, user_id }: GroupMemberRecord) =>
    (role === 'admin' ? 0 : 2) + (user_id === viewerId ? 0 : 1);
  return [...active].sort((a, b) => rank(a) - rank(b));
}

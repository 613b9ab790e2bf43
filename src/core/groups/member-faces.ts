import type { GroupMemberRecord } from '@/core/records';
import { FORMER_HOUSEMATE } from '@/money/person-labels';
import { faceLabel, type PersonFace, personPhoto } from '@/ui/people/faces';
import { rosterInitials } from '@/ui/people/roster-initials';
import { isPlaceholder } from './members';

type MemberWithPhoto = Pick<GroupMemberRecord, 'profile' | 'seat_photo_url' | 'seat_photo_color'>;

/** Their own photo; without one, that which the house has given them. */
export const memberPhoto = (member: MemberWithPhoto | null | undefined): string | null =>
  personPhoto(member?.profile?.avatar_url, member?.seat_photo_url);

/** The colour that stands for the photo which shows. */
export function memberPhotoColor(member: MemberWithPhoto | null | undefined): string | null {
  if (member?.profile?.avatar_url) return member.profile.avatar_color || null;
  return (member?.seat_photo_url && member.seat_photo_color) || null;
}

/** Gives the face of each user of a group; whoever is not among its rows gets the fallback name. */
export function faceMaker(
  members: readonly GroupMemberRecord[],
  me: string | null | undefined,
  fallbackName: string,
): (userId: string) => PersonFace {
  const byId = new Map(members.map((member) => [member.user_id, member]));
  // All deleted accounts have one name: their letters would only be counted through.
  const isDeleted = ({ profile }: GroupMemberRecord) => profile?.name === FORMER_HOUSEMATE;
  // Whoever has claimed a spot has its letters to themselves.
  const named = members.filter((member) => !isDeleted(member) && !member.profile?.merged_into);
  const initials = rosterInitials(
    named.map(({ user_id, profile }) => ({ id: user_id, name: profile?.name || '?' })),
  );
  return (userId) => {
    const member = byId.get(userId);
    const name = member?.full_name || fallbackName;
    return {
      id: userId,
      name,
      imageUrl: memberPhoto(member),
      initials: member && isDeleted(member) ? '?' : initials.get(member?.profile?.merged_into ?? userId),
      placeholder: isPlaceholder(member?.profile),
      label: faceLabel(name, userId === me),
    };
  };
}

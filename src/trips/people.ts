import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import type { GroupMemberRecord } from '@/core/records';
import type { ExpenseItemContext } from '@/money/activity-item';
import { firstNameOf as shortName } from '@/money/person-labels';

export const NOBODY = 'Someone';

export const firstNameOf = (name: string | null | undefined) => shortName(name ?? '').trim() || NOBODY;

export const memberName = (member: GroupMemberRecord | undefined) => member?.profile?.name || NOBODY;

type TripPeople = Required<Pick<ExpenseItemContext, 'nameOf' | 'fullNameOf' | 'photoOf' | 'placeholderOf'>>;

/** Looks up the people of a trip, those who left included. */
export function peopleOnTrip(members: readonly GroupMemberRecord[]): TripPeople {
  const byId = new Map(members.map((member) => [member.user_id, member]));
  return {
    nameOf: (userId) => firstNameOf(byId.get(userId)?.profile?.name),
    fullNameOf: (userId) => byId.get(userId)?.profile?.name,
    photoOf: (userId) => memberPhoto(byId.get(userId)),
    placeholderOf: (userId) => isPlaceholder(byId.get(userId)?.profile),
  };
}

/** What an avatar or a list row needs to show a member. */
export const avatarOf = (member: GroupMemberRecord) => ({
  id: member.user_id,
  name: memberName(member),
  imageUrl: memberPhoto(member),
  placeholder: isPlaceholder(member.profile),
});

import type { GroupMemberRecord } from '@/core/records';
import { firstNameOr, type NameOf } from '@/money/person-labels';
import { memberPhoto } from './member-faces';
import { isPlaceholder } from './members';

/** Looks up the people of a group by their user id. */
export type People = {
  memberOf: (userId: string) => GroupMemberRecord | undefined;
  /** The first name. */
  nameOf: NameOf;
  fullNameOf: (userId: string) => string | null;
  photoOf: (userId: string) => string | null;
  /** Somebody without an account. */
  placeholderOf: (userId: string) => boolean;
};

/** Whoever is not among the members, or has no name, has the `missing` first name. */
export function peopleOf(members: readonly GroupMemberRecord[], missing = 'Someone'): People {
  const byId = new Map(members.map((member) => [member.user_id, member]));
  const memberOf = (userId: string) => byId.get(userId);
  const fullNameOf = (userId: string) => memberOf(userId)?.profile?.name || null;
  return {
    memberOf,
    nameOf: (userId) => firstNameOr(fullNameOf(userId), missing),
    fullNameOf,
    photoOf: (userId) => memberPhoto(memberOf(userId)),
    placeholderOf: (userId) => isPlaceholder(memberOf(userId)?.profile),
  };
}

/** What a house calls one of its members. */
export const housemateName = (member: Pick<GroupMemberRecord, 'profile'> | null | undefined) =>
  member?.profile?.name || 'Housemate';

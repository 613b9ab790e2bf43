import type { GroupMemberRecord } from '@/core/records';
import { firstNameOr, type NameOf, shortNames } from '@/money/person-labels';
import { memberPhoto } from './member-faces';
import { isPlaceholder } from './members';

/** Looks up the people of a group by their user id. */
export type People = {
  memberOf: (userId: string) => GroupMemberRecord | undefined;
  /** What the group calls them: the first name, and more where somebody else has the same. */
  nameOf: NameOf;
  fullNameOf: (userId: string) => string | null;
  photoOf: (userId: string) => string | null;
  /** Somebody without an account. */
  placeholderOf: (userId: string) => boolean;
};

/**
 * `members` are all who are or were in the group, or a name would change from one screen to the next. Whoever is not among
 * them, or has no name, is called as `missing` says.
 */
export function peopleOf(members: readonly GroupMemberRecord[], missing = 'Someone'): People {
  const byId = new Map(members.map((member) => [member.user_id, member]));
  const memberOf = (userId: string) => byId.get(userId);
  const fullNameOf = (userId: string) => memberOf(userId)?.profile?.name || null;
  // Whoever has claimed a spot has its name to themselves.
  const people = members.filter(({ profile }) => !profile?.merged_into);
  const names = shortNames(people.map(({ user_id, profile }) => ({ ...profile, id: user_id })));
  return {
    memberOf,
    nameOf: (userId) => names.get(userId) || firstNameOr(fullNameOf(userId), missing),
    fullNameOf,
    photoOf: (userId) => memberPhoto(memberOf(userId)),
    placeholderOf: (userId) => isPlaceholder(memberOf(userId)?.profile),
  };
}

/** What a house calls one of its members. */
export const housemateName = (member: Pick<GroupMemberRecord, 'profile'> | null | undefined) =>
  member?.profile?.name || 'Housemate';

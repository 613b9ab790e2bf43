import type { GroupMemberRecord } from '@/core/records';
import type { NameOf } from '@/money/person-labels';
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

/** Whoever is not among the members, or has no name, is called as `missing` says. */
export function peopleOf(members: readonly GroupMemberRecord[], missing = 'Someone'): People {
  const byId = new Map(members.map((member) => [member.user_id, member]));
  const memberOf = (userId: string) => byId.get(userId);
  return {
    memberOf,
    nameOf: (userId) => memberOf(userId)?.short_name || missing,
    fullNameOf: (userId) => memberOf(userId)?.full_name || null,
    photoOf: (userId) => memberPhoto(memberOf(userId)),
    placeholderOf: (userId) => isPlaceholder(memberOf(userId)?.profile),
  };
}

/** What a house calls one of its members. */
export const housemateName = (member: Pick<GroupMemberRecord, 'full_name'> | null | undefined) =>
  member?.full_name || 'Housemate';

/*
 * Turns a house's member records into lookups by user id, which answer for unknown ids too.
 */
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import type { GroupMemberRecord } from '@/core/records';
import { firstNameOf } from '@/money/person-labels';

/** Looks up the people of a house by their user id. */
export type People = {
  firstNameOf: (userId: string) => string;
  fullNameOf: (userId: string) => string | null;
  photoOf: (userId: string) => string | null;
  placeholderOf: (userId: string) => boolean;
};

export function peopleOf(members: readonly GroupMemberRecord[]): People {
  // If two records share a user id, the later one wins.
  const byId = new Map(members.map((member) => [member.user_id, member]));
  // An empty name becomes null, just like a missing member or profile.
  const fullNameOf = (userId: string) => byId.get(userId)?.profile?.name || null;
  return {
    // Falls back to 'Someone' when no first name comes out.
    firstNameOf: (userId) => firstNameOf(fullNameOf(userId)?.trim() ?? '') || 'Someone',
    fullNameOf,
    photoOf: (userId) => memberPhoto(byId.get(userId)),
    placeholderOf: (userId) => isPlaceholder(byId.get(userId)?.profile),
  };
}

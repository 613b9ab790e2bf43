import { memberPhotoColor } from '@/core/groups/member-faces';
import { peopleOf } from '@/core/groups/people';
import type { GroupMemberRecord, SettlementTransferRecord } from '@/core/records';
import { faceInitials, youNamer } from '@/money/person-labels';
import { capitalised } from '@/money/text';

/** Who the people of a settle-up are; all functions take a user id. */
export type SettlePeople = {
  /** The viewer. */
  me: string;
  /** The group's currency, in which all its amounts stand. */
  currency: string;
  /** "You", or the short name. */
  label: (userId: string) => string;
  /** The first name. */
  name: (userId: string) => string;
  fullName: (userId: string) => string;
  photo: (userId: string) => string | null;
  photoColor: (userId: string) => string | null;
  /** Somebody who is not on Hovi yet. */
  placeholder: (userId: string) => boolean;
  /** Not known to have left the group: whom nobody here knows has joined since its members were read. */
  member: (userId: string) => boolean;
};

/** `members` are all who are or were in the group; whoever is not among them has the `missing` full name. */
export function settlePeople(
  members: readonly GroupMemberRecord[],
  me: string,
  currency: string,
  missing = 'Someone',
): SettlePeople {
  const people = peopleOf(members);
  const name = (userId: string) => capitalised(people.nameOf(userId));
  return {
    me,
    currency,
    name,
    label: youNamer(me, name),
    fullName: (userId) => people.fullNameOf(userId) || missing,
    photo: people.photoOf,
    photoColor: (userId) => memberPhotoColor(people.memberOf(userId)),
    placeholder: people.placeholderOf,
    member: (userId) => !people.memberOf(userId)?.left_at,
  };
}

/** What an avatar needs to show one of them. */
export function avatarOf(who: Pick<SettlePeople, 'fullName' | 'photo' | 'placeholder'>, userId: string) {
  const name = who.fullName(userId);
  const placeholder = who.placeholder(userId);
  return {
    id: userId,
    name,
    imageUrl: who.photo(userId),
    placeholder,
    initials: placeholder ? undefined : faceInitials(name),
  };
}

/**
 * Whether the viewer may mark this payment between two others: admins do it for those who are not on Hovi. Somebody else
 * who has left may not care whether it is paid, but says themselves whether it arrived.
 */
export function mayTidy(
  { from_user, to_user, status }: Pick<SettlementTransferRecord, 'from_user' | 'to_user' | 'status'>,
  who: Pick<SettlePeople, 'me' | 'member' | 'placeholder'>,
  isAdmin: boolean,
): boolean {
  if (from_user === who.me || to_user === who.me) return false;
  if (who.placeholder(to_user)) return isAdmin || !who.member(to_user);
  return status === 'pending' && !who.member(to_user);
}

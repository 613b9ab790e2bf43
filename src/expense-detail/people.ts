/*
 * Turns a user id into a face or a name for one expense. Ids in `members` go to the group's own
 * face and name makers, others get the fixed name for someone who has left, and the "you" variants
 * are built on top of that choice.
 */
import { faceMaker } from '@/core/groups/member-faces';
import { peopleOf } from '@/core/groups/people';
import type { GroupMemberRecord } from '@/core/records';
import { FORMER_HOUSEMATE, type NameOf, personInSentence, youNamer } from '@/money/person-labels';
import type { PersonFace } from '@/ui/people';

/** The people of an expense, those who left the group included. */
export type ExpensePeople = {
  viewerId: string | null;
  faceOf: (userId: string) => PersonFace;
  firstNameOf: NameOf;
  /** "You", or the first name. */
  labelOf: NameOf;
  /** "you", or the first name. */
  inSentence: NameOf;
};

export function expensePeople(
  members: readonly GroupMemberRecord[],
  viewerId: string | null,
  isTrip: boolean,
): ExpensePeople {
  const memberFace = faceMaker(members, viewerId, isTrip ? 'Guest' : 'Housemate');
  // Both lookups below ask this set first, so an id outside `members` never reaches `memberFace`
  // or `nameOf`. With an empty list every id counts as former.
  const known = new Set(members.map(({ user_id }) => user_id));
  const faceOf = (userId: string) => (known.has(userId) ? memberFace(userId) : formerHousemate(userId));
  const { nameOf } = peopleOf(members, isTrip ? 'Guest' : 'Housemate');
  const firstName = (userId: string) => (known.has(userId) ? nameOf(userId) : FORMER_HOUSEMATE);
  return {
    viewerId,
    faceOf,
    firstNameOf: firstName,
    labelOf: youNamer(viewerId, firstName),
    inSentence: (userId) => personInSentence(userId, viewerId, firstName),
  };
}

const formerHousemate = (id: string): PersonFace => {
  const name = FORMER_HOUSEMATE;
  return { id, name, initials: '?', imageUrl: null, label: name };
};

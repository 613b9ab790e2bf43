import { faceMaker } from '@/core/groups/member-faces';
import type { GroupMemberRecord } from '@/core/records';
import { type NameOf, personInSentence, youNamer } from '@/money/person-labels';
import type { PersonFace } from '@/ui/interaction/people';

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
  const known = new Set(members.map(({ user_id }) => user_id));
  const faceOf = (userId: string) => (known.has(userId) ? memberFace(userId) : formerHousemate(userId));
  const firstNameOf = (userId: string) => firstWord(faceOf(userId).name);
  return {
    viewerId,
    faceOf,
    firstNameOf,
    labelOf: youNamer(viewerId, firstNameOf),
    inSentence: (userId) => personInSentence(userId, viewerId, firstNameOf),
  };
}

/** The whole name when it begins with a blank. */
export const firstWord = (name: string) => name.split(' ')[0] || name;

const formerHousemate = (id: string): PersonFace => {
  const name = 'Former housemate';
  return { id, name, initials: '?', imageUrl: null, label: name };
};

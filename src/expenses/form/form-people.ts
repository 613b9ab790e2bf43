import { faceMaker } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import { peopleOf } from '@/core/groups/people';
import type { LoadedGroup } from '@/core/groups/use-group';
import type { GroupMemberRecord } from '@/core/records';
import { type NameOf, youNamer } from '@/money/person-labels';
import { itemOwnerIds } from '@/money/receipt-shares';
import { personOrder } from '@/receipts';
import type { PersonFace } from '@/ui/people';
import type { StoredExpense } from '../stored-expense';

type FormPeople = {
  /** Those who can share the expense. */
  members: GroupMemberRecord[];
  memberIds: string[];
  /** The same, the user first. */
  ordered: string[];
  inOrder: (ids: readonly string[]) => string[];
  /** The name by which people are put in order. */
  sortName: NameOf;
  /** "Someone" when there is no name. */
  firstName: NameOf;
  /** "You", or the first name. */
  labelOf: NameOf;
  faceOf: (userId: string) => PersonFace;
};

export function formPeople(
  { members: everybody, active, isTrip }: Pick<LoadedGroup, 'members' | 'active' | 'isTrip'>,
  meId: string,
  original: StoredExpense | null,
): FormPeople {
  const named = original ? peopleNamedBy(original) : new Set<string>();
  // On a trip everybody has an account, apart from the spots that an older expense names.
  const members = active.filter(
    ({ user_id, profile }) => !isTrip || !isPlaceholder(profile) || named.has(user_id),
  );
  // A saved expense may name people who have left since.
  const known = original ? everybody : members;

  const { fullNameOf } = peopleOf(members);
  const sortName: NameOf = (userId) => fullNameOf(userId) ?? '';
  const firstName = peopleOf(known).nameOf;
  const inOrder = (ids: readonly string[]) => personOrder(ids, sortName, meId);
  const memberIds = members.map(({ user_id }) => user_id);
  return {
    members,
    memberIds,
    ordered: inOrder(memberIds),
    inOrder,
    sortName,
    firstName,
    labelOf: youNamer(meId, firstName),
    faceOf: faceMaker(known, meId, isTrip ? 'Someone' : 'Housemate'),
  };
}

const peopleNamedBy = ({ paid_by, expense_splits, expense_items }: StoredExpense) =>
  new Set([paid_by, ...expense_splits.map(({ user_id }) => user_id), ...expense_items.flatMap(itemOwnerIds)]);

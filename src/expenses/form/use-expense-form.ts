import { useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import type { LoadedGroup } from '@/core/groups/use-group';
import type { GroupRecord } from '@/core/records';
import { categoryInfo, type GroupType } from '@/money/categories';
import { sumOf } from '@/money/kept-shares';
import { formatCents, toCents } from '@/money/money';
import { randomUuid } from '@/platform/random';
import {
  hasUnsavedInput,
  releaseScanHandoff,
  type ScanHandoff,
  scanHandoff,
  useReceiptLines,
} from '@/receipts';
import { useExpensePhoto } from '@/receipts/parts';
import { tripPhase } from '@/trips';
import type { RefusedExpense } from '../refused-expense';
import { keptShares } from '../split/kept-shares';
import { linesFromSaved, linesKey } from '../split/saved-lines';
import { splitPrefill, storedSplit } from '../split/saved-split';
import { splitView } from '../split/split-view';
import { useExpenseSplits } from '../split/use-expense-splits';
import type { StoredExpense } from '../stored-expense';
import { editChanges, editRights } from './edit-rights';
import { formPeople } from './form-people';
import { useDuplicateCheck } from './use-duplicate-check';
import { useFormFields } from './use-form-fields';

export type FormScope = Omit<LoadedGroup, 'group'> & { group: GroupRecord };
/** A saved expense with an address under which its photo can be seen. */
export type Editing = {
  expense: StoredExpense;
  photoUrl: string | null;
  /** Opens the form anew, with the expense as it is now. */
  reopen: () => void;
};
export type ExpenseFormState = ReturnType<typeof useExpenseForm>;

/** Everything that the form knows: its fields, the photo, the lines, the split, and what may be changed. */
export function useExpenseForm(
  scope: FormScope,
  meId: string,
  editing: Editing | null,
  refused: RefusedExpense | null = null,
) {
  const { group, isTrip } = scope;
  const original = editing?.expense ?? null;
  /** What the form opens with. */
  const first = original ?? refused?.expense ?? null;
  const groupType: GroupType = isTrip ? 'trip' : 'house';
  // Whoever joins while the form is open has no part in a bill from before their time.
  const [opening] = useState(() => scope.active.map(({ user_id }) => user_id));
  const active = original ? scope.active.filter(({ user_id }) => opening.includes(user_id)) : scope.active;
  const people = formPeople({ ...scope, active }, meId, original);
  const { memberIds, inOrder, firstName } = people;

  const fields = useFormFields(first, groupType, refused?.why);
  const { totalCents, paidTime, expenseDate, description, amount, category } = fields;
  const payerId = fields.payerId ?? meId;

  const kept = keptShares(original, memberIds);

  // What the form opened with: later reloads must not move it under the member's hands.
  const [seed] = useState(randomUuid);
  const [opened] = useState(() => {
    const lines = first ? linesFromSaved(first.expense_items, first.paid_by) : [];
    const joinedSince = people.members.flatMap(({ user_id, joined_at }) =>
      original && joined_at > original.created_at ? [user_id] : [],
    );
    return {
      photoUrl: editing?.photoUrl ?? refused?.photo?.uri ?? null,
      prefill: first && splitPrefill(first, memberIds, joinedSince),
      lines,
      linesKey: linesKey(lines),
    };
  });

  const splits = useExpenseSplits({
    original,
    first,
    prefill: opened.prefill,
    memberIds,
    inOrder,
    storedTotal: first ? toCents(first.amount) : 0,
    seed,
    isTrip,
    houseId: group.id,
    totalCents,
    keptCents: sumOf(kept),
  });
  const lines = useReceiptLines({
    initial: () => opened.lines,
    // Whoever leaves before a new expense is saved has no part in it; a saved one keeps theirs.
    table: original ? undefined : memberIds,
    sortName: people.sortName,
    meId,
    onOpenRow: () => splits.setByItemOpen(null),
  });
  const handoff = useScanHandoff();
  const photo = useExpensePhoto({
    ...fields,
    editing,
    handoff,
    refused,
    isTrip,
    lines,
    ...splits,
  });

  const rights = editRights(original, {
    members: scope.members,
    settings: group.settings,
    meId,
    firstName,
  });
  const changesOf = (expense: StoredExpense | null) =>
    editChanges(
      expense,
      {
        description,
        totalCents,
        payerId,
        expenseDate,
        paidTime,
        category,
        photoUri: photo.photoUri,
        splits,
        lines: lines.items,
      },
      opened,
      { memberIds, groupType, rights, kept },
    );
  const changes = changesOf(original);
  const view = splitView(splits, {
    original,
    stored: original && storedSplit(original),
    kept,
    resplit: changes.resplit,
    members: people.members,
    memberIds,
    ordered: people.ordered,
    inOrder,
    totalCents,
    currency: group.currency,
    seed,
    isTrip,
    payerId,
    meId,
    lines,
    itemsPending: photo.itemsPending,
    faceOf: people.faceOf,
    labelOf: people.labelOf,
    firstName,
  });
  const duplicates = useDuplicateCheck({
    userId: meId,
    houseId: original ? null : group.id,
    totalCents,
    expenseDate,
    paidTime,
    photoUri: photo.photoUri,
    photoFingerprint: photo.photoFingerprint,
  });

  return {
    group,
    groupType,
    isTrip,
    meId,
    /** Everybody who is or was in the group. */
    everybody: scope.members,
    original,
    reopen: editing?.reopen,
    refused,
    /** People, rights and currency as they are now. */
    refreshGroup: scope.refresh,
    opened,
    /** The shares of people who have left. */
    kept,
    people,
    fields,
    payerId,
    splits,
    view,
    lines,
    photo,
    /** It began with a scanned receipt. */
    scanned: handoff !== null,
    rights,
    changes,
    duplicates,
    categoryRow: categoryInfo(category, groupType),
    money: (cents: number) => formatCents(cents, group.currency),
    /** Nothing new is logged on a trip that is over. */
    ended: !original && isTrip && tripPhase(group) === 'ended',
    /** Leaving would lose something, unless it has just been saved. */
    unsaved: first
      ? changesOf(first).editChanged
      : hasUnsavedInput({ saved: false, description, amount, photo: photo.photoUri, lines: lines.items }),
  };
}

/** What the scanner has left for this form. */
function useScanHandoff(): ScanHandoff | null {
  const { scan } = useLocalSearchParams<{ scan?: string }>();
  const [handoff] = useState(() => scanHandoff(scan));
  useEffect(() => () => releaseScanHandoff(scan), [scan]);
  return handoff;
}

/** What a member may change about a saved expense, and what they have changed. */
import {
  canChangeCategory,
  type ExpenseAccess,
  expenseAccess,
  expenseApprovers,
  expenseChangeMode,
  orList,
} from '@/core/expenses/change-rules';
import type { GroupMemberRecord, GroupSettings } from '@/core/records';
import { categoryInfo, type GroupType } from '@/money/categories';
import { toCents } from '@/money/money';
import { type NameOf, personInSentence } from '@/money/person-labels';
import { momentOf } from '@/money/purchase-moment';
import type { ReceiptLine } from '@/receipts';
import { linesKey } from '../split/saved-lines';
import { type SplitPrefill, sameCents, sameSet, storedSplit, weightsKey } from '../split/saved-split';
import type { ExpenseSplits } from '../split/use-expense-splits';
import type { StoredExpense } from '../stored-expense';

export type EditRights = {
  access: ExpenseAccess;
  settled: boolean;
  /** Nothing but the category may change. */
  lockedRest: boolean;
  categoryOpen: boolean;
  /** Changes go to the approvers first. */
  needsApproval: boolean;
  approvers: string[];
  /** "you or Ben" */
  approverNames: string;
};

const OWN: EditRights = {
  access: 'owner',
  settled: false,
  lockedRest: false,
  categoryOpen: true,
  needsApproval: false,
  approvers: [],
  approverNames: orList([]),
};

export function editRights(
  original: StoredExpense | null,
  group: {
    members: readonly GroupMemberRecord[];
    settings: GroupSettings;
    meId: string;
    firstName: NameOf;
  },
): EditRights {
  if (!original) return OWN;
  const { members, settings, meId, firstName } = group;
  const access = expenseAccess(original, meId, members, expenseChangeMode(settings));
  const settled = original.settlement_id !== null;
  const approvers = expenseApprovers(original, members);
  return {
    access,
    settled,
    lockedRest: settled || access === 'none',
    categoryOpen: canChangeCategory(original, meId, members),
    needsApproval: access === 'request',
    approvers,
    approverNames: orList(approvers.map((id) => personInSentence(id, meId, firstName))),
  };
}

/** The form's side of the comparison. */
export type EditedExpense = {
  description: string;
  totalCents: number;
  payerId: string;
  expenseDate: string;
  paidTime: string | null;
  category: string;
  photoUri: string | null;
  splits: ExpenseSplits;
  lines: readonly ReceiptLine[];
};

/** What the form opened with. */
type OpenedWith = { photoUrl: string | null; prefill: SplitPrefill | null; linesKey: string };

export type EditChanges = {
  description: boolean;
  payer: boolean;
  when: boolean;
  photo: boolean;
  category: boolean;
  /** The shares must be worked out anew. */
  resplit: boolean;
  /** Anything but the category. */
  restChanged: boolean;
  editChanged: boolean;
};

const NONE: EditChanges = {
  description: false,
  payer: false,
  when: false,
  photo: false,
  category: false,
  resplit: false,
  restChanged: false,
  editChanged: false,
};

export function editChanges(
  original: StoredExpense | null,
  form: EditedExpense,
  opened: OpenedWith,
  context: {
    memberIds: readonly string[];
    groupType: GroupType;
    rights: EditRights;
    /** The shares of people who have left. */
    kept: ReadonlyMap<string, number>;
  },
): EditChanges {
  if (!original) return NONE;
  const { rights, groupType, memberIds, kept } = context;
  const payer = form.payerId !== original.paid_by;
  const changes = {
    description: form.description.trim() !== original.description,
    payer,
    when:
      form.expenseDate !== original.expense_date ||
      form.paidTime !== momentOf(original.expense_date, original.purchased_at).time,
    photo: form.photoUri !== opened.photoUrl,
    category: form.category !== categoryInfo(original.category, groupType).key,
    resplit:
      form.totalCents !== toCents(original.amount) ||
      splitChanged(original, form, opened, memberIds, kept, payer),
  };
  const restChanged =
    !rights.lockedRest &&
    (changes.description || changes.payer || changes.when || changes.photo || changes.resplit);
  return {
    ...changes,
    restChanged,
    editChanged: restChanged || (rights.categoryOpen && !rights.settled && changes.category),
  };
}

function splitChanged(
  original: StoredExpense,
  { splits, lines }: EditedExpense,
  { prefill, linesKey: openedLines }: OpenedWith,
  memberIds: readonly string[],
  kept: ReadonlyMap<string, number>,
  payerChanged: boolean,
): boolean {
  if (!prefill) return false;
  if (splits.method !== prefill.method) return true;
  switch (splits.method) {
    case 'equal':
      return !sameSet(splits.outIds, prefill.outIds);
    case 'shares':
      return weightsKey(memberIds, splits.weights) !== weightsKey(memberIds, prefill.weights);
    case 'amounts':
      return (
        splits.amountsHeld !== splits.openedAmounts &&
        !(
          splits.amounts.ready &&
          sameCents(new Map([...splits.amounts.splits, ...kept]), storedSplit(original))
        )
      );
    case 'items':
      return (
        payerChanged ||
        linesKey(lines) !== openedLines ||
        !sameSet(splits.byItemParticipants, prefill.byItemShared ?? memberIds)
      );
    // The period of a saved bill stays.
    case 'days':
      return false;
  }
}

import { underKeptId } from '@/core/backend/lost-answers';
import { sentExpenseKey, writeMemory } from '@/core/data/focus-cache';
import type { CreateExpenseInput } from '@/core/expenses/create-expense';
import { deleteExpense } from '@/core/expenses/delete-expenses';
import { fetchPresence } from '@/core/expenses/presence';
import { PhotoProblem, sendExpense } from '@/core/expenses/send-expense';
import { WordedError } from '@/core/problems';
import type { ExpenseRecord } from '@/core/records';
import { settleWithin } from '@/core/settle-within';
import { purchaseIso } from '@/money/purchase-moment';
import { shareRows } from '@/money/split';
import { byItemSave } from '@/receipts';
import type { ExpenseFormState } from '../form/use-expense-form';
import { NOBODY_HOME } from '../split/days-view';
import type { Presence, Split } from '../split/split-context';
import { SPLIT_NOT_READY } from '../split/ways';
import { photoOf } from './photo';

/** After so long the days that the form knows are good enough. */
const PRESENCE_MS = 3000;

/** Tells the member what to mend in the form. */
export class FormProblem extends WordedError {}

export type SavedExpense = {
  id: string;
  /** What to say of one that is not stored yet, and waits on the phone. */
  waits: string | null;
  splits: Split;
};

/**
 * Stores a new expense with its photo, or keeps both for later when the backend can't be reached. Throws `NotWanted` when
 * `isWanted` says no. `isLeft` tells whether the form has been left meanwhile.
 */
export async function saveNewExpense(
  form: ExpenseFormState,
  isWanted?: () => Promise<boolean>,
  isLeft?: () => boolean,
): Promise<SavedExpense> {
  const { splits, items } = await sharesOf(form);
  const [receiptHash, photo] = await Promise.all([form.photo.photoFingerprint(), photoOf(form)]).catch(
    (cause) => {
      throw new PhotoProblem('', { cause });
    },
  );
  const facts = factsOf(form);
  const save = async (id: string): Promise<SavedExpense> => {
    const withPhoto = photo && { receiptPath: photo.path, receiptHash };
    const input = { ...facts, ...withPhoto, id, splits: new Map(splits), items };
    const expense = await sendExpense(input, photo, isWanted, isLeft);
    if (typeof expense === 'string') return { id, splits, waits: expense };
    // On a slow network the receipt would wait for what is known here.
    writeMemory(sentExpenseKey(id), withParts(expense, input));
    return { id, splits, waits: null };
  };
  // Without an answer, and without room on the phone to let it wait, the expense may be stored all the same.
  return underKeptId([facts, [...splits], items, receiptHash], save, {
    form: form.opened,
    takeBack: (id) => deleteExpense({ id }),
    nothingThere: 'WE001',
  });
}

const withParts = (expense: ExpenseRecord, { splits, items }: CreateExpenseInput): ExpenseRecord => ({
  ...expense,
  expense_splits: shareRows(splits),
  expense_items: items,
});

function factsOf(form: ExpenseFormState): Omit<CreateExpenseInput, 'splits'> {
  const { group, isTrip, fields, splits, view, payerId, meId } = form;
  const { expenseDate, paidTime } = fields;
  const byDays = view.mode === 'prorated';
  return {
    houseId: group.id,
    payerId,
    createdBy: meId,
    description: fields.description.trim(),
    vendor: fields.vendor,
    amountCents: fields.totalCents,
    currency: group.currency,
    groupName: group.name,
    expenseDate,
    purchasedAt: purchaseIso({ date: expenseDate, time: paidTime }),
    servicePeriodStart: byDays ? splits.periodStart : null,
    servicePeriodEnd: byDays ? splits.periodEnd : null,
    mode: view.mode,
    splitWeights: weightsOf(form),
    category: fields.category,
    notify: true,
    stats: { context: isTrip ? 'trip' : 'house', kind: form.scanned ? 'receipt' : 'manual' },
    atomic: true,
  };
}

/** What the backend keeps of a split beside everybody's share; null when these say it all. */
export function weightsOf({ splits, view }: ExpenseFormState): Record<string, number> | null {
  if (splits.method === 'shares') return view.allWeights;
  // Nobody could tell later who was in with a share of nothing.
  if (splits.method === 'items') return Object.fromEntries(splits.byItemParticipants.map((id) => [id, 1]));
  return null;
}

async function sharesOf(
  form: ExpenseFormState,
): Promise<Pick<CreateExpenseInput, 'items'> & { splits: Split }> {
  if (form.splits.method === 'items') return itemisedShares(form);
  const presence = form.splits.method === 'days' ? await presenceFor(form) : null;
  if (presence && form.view.days.nobodyHomeIn(presence)) throw new FormProblem(NOBODY_HOME);
  const splits = form.view.splitFor(presence);
  if (!splits) throw new FormProblem(SPLIT_NOT_READY);
  return { splits };
}

export const itemisedShares = ({ fields, lines, splits, payerId }: ExpenseFormState) =>
  byItemSave({
    totalCents: fields.totalCents,
    lines: lines.items,
    participantIds: splits.byItemParticipants,
    payerId,
  });

/** Who was home in the period of the bill, by what is known now: time away may have been noted since the form opened. */
export async function presenceFor({ group, splits }: ExpenseFormState): Promise<Presence> {
  const now = fetchPresence(group.id, splits.periodStart, splits.periodEnd);
  return splits.daysHome ? settleWithin(now, PRESENCE_MS, splits.daysHome) : now;
}

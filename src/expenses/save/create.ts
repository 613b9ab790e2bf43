import { underKeptId } from '@/core/backend/lost-answers';
import { sentExpenseKey, writeMemory } from '@/core/data/focus-cache';
import { canBeSentLater } from '@/core/expenses/can-be-sent-later';
import { type CreateExpenseInput, createExpense } from '@/core/expenses/create-expense';
import { deleteExpense } from '@/core/expenses/delete-expenses';
import { keepPhotoOffline } from '@/core/expenses/offline-photos';
import { enqueueExpense } from '@/core/expenses/offline-queue';
import { fetchPresence } from '@/core/expenses/presence';
import { isNetworkError, provesNothingChanged, WordedError } from '@/core/problems';
import type { ExpenseRecord } from '@/core/records';
import { toDollars } from '@/money/money';
import { purchaseIso } from '@/money/purchase-moment';
import { byItemSave } from '@/receipts';
import { removeReceiptPhoto } from '@/receipts/parts';
import type { ExpenseFormState } from '../form/use-expense-form';
import { NOBODY_HOME, type Presence, SPLIT_NOT_READY, type Split } from '../split/split-view';
import { uploadFormPhoto } from './photo';

/** Tells the member what to mend in the form. */
export class FormProblem extends WordedError {}
/** The expense was not even tried. */
export class PhotoProblem extends Error {}

export type SavedExpense = {
  id: string;
  /** The backend can't be reached, and the expense waits on the phone. */
  queued: boolean;
  splits: Split;
};

/** Stores a new expense with its photo, or keeps both for later when the backend can't be reached. */
export async function saveNewExpense(form: ExpenseFormState): Promise<SavedExpense> {
  const { splits, items } = await sharesOf(form);
  const [receiptHash, upload] = await Promise.all([
    form.photo.photoFingerprint(),
    uploadFormPhoto(form),
  ]).catch((cause) => {
    throw new PhotoProblem('', { cause });
  });
  const photo = upload && { receiptPath: upload.offline ? upload.offline.path : upload.path, receiptHash };
  const facts = factsOf(form);
  const save = async (id: string): Promise<SavedExpense> => {
    const input = { ...facts, ...photo, id, splits: new Map(splits), items };
    if (upload?.offline) {
      const { base64, path } = upload.offline;
      await enqueueExpense(input, undefined, { localUri: await keepPhotoOffline(base64, id), path });
      return { id, splits, queued: true };
    }
    try {
      return { id, splits, queued: !(await created(input)) };
    } catch (error) {
      if (upload && provesNothingChanged(error)) removeReceiptPhoto(upload.path).catch(() => {});
      throw error;
    }
  };
  // Without an answer, and without room on the phone to let it wait, the expense may be stored all the same.
  const sent = { form: form.opened, takeBack: (id: string) => deleteExpense({ id }), neverStored: 'WE001' };
  return underKeptId([facts, [...splits], items, receiptHash], save, upload?.offline ? undefined : sent);
}

/** Answers false when the expense has gone into the queue instead. */
async function created(input: CreateExpenseInput): Promise<boolean> {
  try {
    const expense = await createExpense({ ...input, now: true });
    // On a slow network the receipt would wait for what is known here.
    writeMemory(sentExpenseKey(expense.id), withParts(expense, input));
    return true;
  } catch (error) {
    if (!canBeSentLater(error)) throw error;
    await enqueueExpense(input);
    return false;
  }
}

const withParts = (expense: ExpenseRecord, { splits, items }: CreateExpenseInput): ExpenseRecord => ({
  ...expense,
  expense_splits: [...splits].flatMap(([user_id, cents]) =>
    cents ? { expense_id: expense.id, user_id, amount: toDollars(cents) } : [],
  ),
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
    expenseDate,
    purchasedAt: purchaseIso({ date: expenseDate, time: paidTime }),
    servicePeriodStart: byDays ? splits.periodStart : null,
    servicePeriodEnd: byDays ? splits.periodEnd : null,
    mode: view.mode,
    splitWeights: splits.method === 'shares' ? view.allWeights : null,
    category: fields.category,
    notify: true,
    stats: { context: isTrip ? 'trip' : 'house', kind: form.scanned ? 'receipt' : 'manual' },
    atomic: true,
  };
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
  try {
    return await fetchPresence(group.id, splits.periodStart, splits.periodEnd);
  } catch (error) {
    if (splits.daysHome && isNetworkError(error)) return splits.daysHome;
    throw error;
  }
}

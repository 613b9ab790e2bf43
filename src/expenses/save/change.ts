import {
  applyExpenseChange,
  changeExpenseCategory,
  type ExpenseChange,
  requestExpenseChange,
} from '@/core/expenses/change-requests';
import { PhotoProblem } from '@/core/expenses/send-expense';
import { removeReceiptPhoto, uploadReceiptPhoto } from '@/core/photos/receipt-photos';
import { provesNothingChanged, WordedError } from '@/core/problems';
import { withKept } from '@/money/kept-shares';
import { toCents, toDollars } from '@/money/money';
import { purchaseIso } from '@/money/purchase-moment';
import { shareRows } from '@/money/split';
import type { ExpenseFormState } from '../form/use-expense-form';
import { NOBODY_HOME } from '../split/days-view';
import { withSavedIds } from '../split/saved-lines';
import { sameSet, storedSplit } from '../split/saved-split';
import { SPLIT_NOT_READY } from '../split/ways';
import type { StoredExpense } from '../stored-expense';
import { itemisedShares, presenceFor, weightsOf } from './create';
import { photoOf } from './photo';

type Form = ExpenseFormState & { original: StoredExpense };

/** The category was saved, but nothing else. */
export class RestNotSent extends Error {}

/** What to tell about a change that others must approve. */
type SentNote = { title: string; line: string };

/** Applies what has changed, or sends it to those who decide. */
export async function saveChanges(form: Form): Promise<SentNote | null> {
  const { original, rights, changes, fields } = form;
  // Everybody may set the category, so it needn't wait for anybody.
  const categoryFirst = changes.category && (rights.needsApproval || rights.lockedRest);
  if (categoryFirst) await changeExpenseCategory(original.id, fields.category);
  if (categoryFirst && !changes.restChanged) return null;
  try {
    await saveRest(form, categoryFirst);
  } catch (cause) {
    throw categoryFirst ? new RestNotSent('', { cause }) : cause;
  }
  if (!rights.needsApproval) return null;
  const names = rights.approverNames;
  if (categoryFirst) {
    return { title: 'Category updated', line: `The rest was sent to ${names} to approve.` };
  }
  const who = rights.approvers.length > 1 ? 'one of them approves' : 'they approve';
  return { title: `Sent to ${names}`, line: `The change applies once ${who} it.` };
}

async function saveRest(form: Form, categoryDone: boolean): Promise<void> {
  const { original, rights, changes, fields, payerId, meId } = form;
  const patch: ExpenseChange['patch'] = {};
  if (changes.description) patch.description = fields.description.trim();
  if (changes.payer) patch.paid_by = payerId;
  if (changes.when) {
    const { expenseDate: date, paidTime: time } = fields;
    Object.assign(patch, { expense_date: date, purchased_at: purchaseIso({ date, time }) });
  }
  if (changes.category && !categoryDone) patch.category = fields.category;
  const shares = changes.resplit ? await newShares(form) : null;
  Object.assign(patch, shares?.patch);

  const photoPath = changes.photo ? await uploadedPath(form) : null;
  if (changes.photo) patch.receipt_path = photoPath;
  const proposal: ExpenseChange = {
    patch,
    ...(shares && { splits: shares.splits }),
    ...(shares?.items && { items: shares.items }),
    ...((shares || changes.payer) && { base: baseOf(original) }),
  };
  try {
    if (!rights.needsApproval) await applyExpenseChange(original.id, proposal);
    else await requestExpenseChange(original.id, meId, proposal, form.opened);
  } catch (error) {
    const { photoUri } = form.photo;
    if (photoPath && photoUri) {
      if (provesNothingChanged(error)) {
        perhapsNamed.delete(photoUri);
        removeReceiptPhoto(photoPath);
      } else perhapsNamed.set(photoUri, photoPath);
    }
    throw error;
  }
}

/** Photos of changes that may have been stored: the next try must send the same change. */
const perhapsNamed = new Map<string, string>();

/** A change doesn't wait for the network, so its photo can't either. */
async function uploadedPath(form: Form): Promise<string | null> {
  const { photoUri } = form.photo;
  const earlier = photoUri && perhapsNamed.get(photoUri);
  if (earlier) return earlier;
  try {
    const photo = await photoOf(form);
    if (photo) await uploadReceiptPhoto(photo);
    return photo?.path ?? null;
  } catch (cause) {
    throw new PhotoProblem('', { cause });
  }
}

type NewShares = Pick<ExpenseChange, 'patch' | 'splits' | 'items'>;

async function newShares(form: Form): Promise<NewShares> {
  const { original, fields, view, splits, kept } = form;
  // Only what is new: else an old amount would come back with the shares.
  const patch = {
    ...(fields.totalCents !== toCents(original.amount) && { amount: toDollars(fields.totalCents) }),
    ...(modeChanged(form) && { split_mode: view.mode }),
    ...newWeights(form),
  };
  if (splits.method === 'items') {
    const itemised = itemisedShares(form);
    const items = withSavedIds(itemised.items, form.lines.items, original.expense_items);
    const all = withKept(fields.totalCents, itemised.splits, kept, view.items.sharers);
    return { patch, splits: shareRows(all), items };
  }
  const byDays = splits.method === 'days';
  const shares = view.splitFor(byDays && !view.days.recorded ? await presenceFor(form) : splits.daysHome);
  if (!shares) throw new WordedError(byDays ? NOBODY_HOME : SPLIT_NOT_READY);
  return { patch, splits: shareRows(shares) };
}

/** Somebody who joined since is not in an equal split, and nobody has taken them out. */
function modeChanged({ original, opened, splits, view }: Form): boolean {
  const { prefill } = opened;
  const samePeople = prefill?.method === 'equal' && sameSet(prefill.outIds, splits.outIds);
  return view.mode !== original.split_mode && !(splits.method === 'equal' && samePeople);
}

/** What the form showed of the money when it opened; the backend refuses a change to anything else. */
const baseOf = (original: StoredExpense): ExpenseChange['base'] => ({
  amount_cents: toCents(original.amount),
  paid_by: original.paid_by,
  split_mode: original.split_mode,
  splits: Object.fromEntries(storedSplit(original)),
  lines: Object.fromEntries(
    original.expense_items.map(({ id, name, price, personal_user_ids }) => [
      id,
      [name, price, personal_user_ids],
    ]),
  ),
});

/** Those of another way of splitting go with it. */
function newWeights(form: Form): Pick<ExpenseChange['patch'], 'split_weights'> {
  const { split_mode, split_weights } = form.original;
  const saved = split_mode === form.view.mode ? (split_weights ?? null) : null;
  const weights = weightsOf(form);
  // Whoever is missing among the saved ones has none.
  const ids = Object.keys({ ...saved, ...weights });
  const same = !saved === !weights && ids.every((id) => (saved?.[id] ?? 0) === (weights?.[id] ?? 0));
  return same ? {} : { split_weights: weights };
}

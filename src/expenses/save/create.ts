import { createExpense } from '@/core/expenses/create-expense';
import { isNetworkError } from '@/core/expenses/network-failure';
import { enqueueExpense } from '@/core/expenses/offline-queue';
import { fetchPresence } from '@/core/expenses/presence';
import { purchaseIso } from '@/money/purchase-moment';
import { randomUuid } from '@/platform/random';
import { byItemSave } from '@/receipts';
import type { ExpenseFormState } from '../form/use-expense-form';
import { NOBODY_HOME, type Presence, SPLIT_NOT_READY } from '../split/split-view';

/** Tells the member what to mend in the form. */
export class FormProblem extends Error {}

export type SavedExpense = {
  id: string;
  /** Without a network it waits on the phone. */
  queued: boolean;
  splits: ReadonlyMap<string, number>;
};

/** Stores a new expense, or keeps it for later when the backend can't be reached. */
export async function saveNewExpense(form: ExpenseFormState): Promise<SavedExpense> {
  const { group, isTrip, fields, splits, view, lines, payerId, meId } = form;
  const { totalCents, expenseDate, paidTime } = fields;
  const id = randomUuid();

  const byDays = view.mode === 'prorated';
  const presence = byDays ? await presenceFor(form) : null;
  const itemised =
    splits.method === 'items'
      ? byItemSave({
          totalCents,
          lines: lines.items,
          participantIds: splits.byItemParticipants,
          payerId,
        })
      : null;
  const shares = itemised?.splits ?? view.splitFor(presence);
  if (!shares) throw new FormProblem(SPLIT_NOT_READY);

  const input = {
    id,
    houseId: group.id,
    payerId,
    createdBy: meId,
    description: fields.description.trim(),
    vendor: fields.vendor,
    amountCents: totalCents,
    expenseDate,
    purchasedAt: purchaseIso({ date: expenseDate, time: paidTime }),
    servicePeriodStart: byDays ? splits.periodStart : null,
    servicePeriodEnd: byDays ? splits.periodEnd : null,
    mode: view.mode,
    splitWeights: splits.method === 'shares' ? view.allWeights : null,
    splits: new Map(shares),
    items: itemised?.items,
    category: fields.category,
    notify: true,
    stats: { context: isTrip ? ('trip' as const) : ('house' as const), kind: 'manual' as const },
    atomic: true,
  };
  try {
    await createExpense(input);
    return { id, queued: false, splits: shares };
  } catch (error) {
    if (!isNetworkError(error)) throw error;
    await enqueueExpense(input);
    return { id, queued: true, splits: shares };
  }
}

/** Who was home in the period of the bill. */
async function presenceFor({ group, splits, view }: ExpenseFormState): Promise<Presence> {
  const presence = splits.daysHome ?? (await fetchPresence(group.id, splits.periodStart, splits.periodEnd));
  if (view.days.nobodyHomeIn(presence)) throw new FormProblem(NOBODY_HOME);
  return presence;
}

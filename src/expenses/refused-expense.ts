import { failedExpenses } from '@/core/expenses/offline-queue';
import type { QueueItem } from '@/core/expenses/queue-items';
import { toDollars } from '@/money/money';
import { shareRows } from '@/money/split';
import { readKeptFile } from '@/platform/kept-files';
import type { StoredExpense } from './stored-expense';

/** An expense that waited on the phone and that the backend refused, for its user to mend in the form. */
export type RefusedExpense = {
  /** Its place in the queue, which it keeps until the form has saved it. */
  itemId: string;
  why: string | null;
  expense: StoredExpense;
  photo: { uri: string; base64: string } | null;
};

/** Null when it has been sent or discarded meanwhile. */
export async function openRefused(itemId: string, userId: string): Promise<RefusedExpense | null> {
  const item = (await failedExpenses(userId)).find(({ id }) => id === itemId);
  if (!item) return null;
  const base64 = item.photo ? await readKeptFile(item.photo.localUri) : null;
  return {
    itemId,
    why: item.lastError,
    expense: asStored(item),
    photo: base64 === null ? null : { uri: `data:image/jpeg;base64,${base64}`, base64 },
  };
}

function asStored({ id, payload, createdAt }: QueueItem): StoredExpense {
  const { splits, items = [] } = payload;
  return {
    id,
    house_id: payload.houseId,
    paid_by: payload.payerId,
    created_by: payload.createdBy,
    created_at: createdAt,
    description: payload.description,
    vendor: payload.vendor,
    amount: toDollars(payload.amountCents),
    expense_date: payload.expenseDate,
    purchased_at: payload.purchasedAt,
    category: payload.category ?? null,
    service_period_start: payload.servicePeriodStart,
    service_period_end: payload.servicePeriodEnd,
    settlement_id: null,
    split_mode: payload.mode,
    split_weights: payload.splitWeights,
    expense_splits: shareRows(new Map(splits)),
    expense_items: items.map((line, index) => ({
      id: String(index),
      expense_id: id,
      name: line.name,
      price: line.price,
      is_personal: line.is_personal,
      personal_user_id: line.personal_user_id ?? null,
      personal_user_ids: line.personal_user_ids ?? null,
      owner_units: line.owner_units ?? null,
      source: line.source ?? 'scan',
      quantity: line.quantity ?? null,
      unit_price: line.unit_price ?? null,
      unit: line.unit ?? null,
    })),
  };
}

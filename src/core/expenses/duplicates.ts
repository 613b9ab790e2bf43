/*
 * Looks for expenses that may be the one being entered. `findDuplicateExpenses` first reads the
 * queue on the phone, then runs up to three backend searches side by side, and turns to the
 * phone's list of sent expenses when nothing was found and a search gave no answer. Each match
 * carries its reason, from which `isStrongDuplicate` and `duplicateReasonLabel` work.
 */
import { supabase } from '@/core/backend/client';
import type { ExpenseRecord } from '@/core/records';
import { settleWithin } from '@/core/settle-within';
import { toCents, toDollars } from '@/money/money';
import { isAwaited, pendingExpenses } from './offline-queue';
import type { QueueItem } from './queue-items';
import { sentExpenses } from './sent-expenses';

/**
 * Applies to each search; as they run side by side, three of them wait about three seconds
 * together, not nine.
 */
const LOOK_UP_MS = 3000;

/**
 * The order ranks the matches from the phone, and the searches below are listed in the same order.
 */
const SUREST_FIRST = ['image', 'moment', 'day-amount'] as const;
type DuplicateReason = (typeof SUREST_FIRST)[number];

export type DuplicateMatch = {
  expense: Pick<
    ExpenseRecord,
    | 'id'
    | 'description'
    | 'vendor'
    | 'amount'
    | 'expense_date'
    | 'purchased_at'
    | 'paid_by'
    | 'created_by'
    | 'created_at'
  >;
  reason: DuplicateReason;
  /** The user's own, known from this phone alone: it has no page to look at. */
  onPhone?: boolean;
};

/** What is known of an expense before it is saved. */
type DuplicateQuery = {
  /** Who logs it: theirs may also wait on this phone. */
  userId?: string;
  receiptHash?: string | null;
  purchasedAt?: string | null;
  amountCents?: number | null;
  expenseDate?: string | null;
};

/** Expenses of the house that may be the same one, the surest first. Never fails: then there is none. */
export async function findDuplicateExpenses(
  houseId: string,
  query: DuplicateQuery,
): Promise<DuplicateMatch[]> {
  // Sorted by reason, so the first entry tells whether there is anything surer than "day-amount".
  const waiting = await findOnPhone(pendingExpenses, houseId, query);
  // Nobody needs a network to hear of it.
  if (waiting[0] && waiting[0].reason !== 'day-amount') return waiting;
  const { receiptHash, purchasedAt, amountCents, expenseDate } = query;
  // Null spreads to nothing: without an amount the "moment" search goes by the time alone, while
  // "day-amount" is left out.
  const amount = amountCents && amountCents > 0 ? { amount: toDollars(amountCents) } : null;
  const searches: [DuplicateReason, Record<string, string | number>][] = [];
  if (receiptHash) searches.push(['image', { receipt_hash: receiptHash }]);
  if (purchasedAt) searches.push(['moment', { purchased_at: purchasedAt, ...amount }]);
  if (expenseDate && amount) searches.push(['day-amount', { expense_date: expenseDate, ...amount }]);
  const lookUp = async ([reason, columns]: (typeof searches)[number]): Promise<DuplicateMatch[]> => {
    const { data } = await supabase
      .from('expenses')
      .select('id, description, vendor, amount, expense_date, purchased_at, paid_by, created_by, created_at')
      .eq('house_id', houseId)
      .is('deleted_at', null)
      .match(columns)
      .limit(3)
      .throwOnError();
    return data.map((expense) => ({ expense, reason }));
  };
  // Null stands for a search without an answer, an empty list for one that found nothing. The
  // fallback below depends on that difference.
  const found = await Promise.all(
    searches.map((search) => settleWithin<DuplicateMatch[] | null>(lookUp(search), LOOK_UP_MS, null)),
  );
  const matches = found.flatMap((rows) => rows ?? []);
  if (!matches.length && found.includes(null))
    matches.push(...(await findOnPhone(sentExpenses, houseId, query)));
  // Only "day-amount" matches can be left in here, so they go last.
  matches.push(...waiting);
  // The first match of an id stays, and with it the surest reason: an expense found by "image" and
  // again by "moment" is listed once, as "image".
  return matches.filter(
    ({ expense }, index) => matches.findIndex((match) => match.expense.id === expense.id) === index,
  );
}

/** The same among what the user has logged on this phone. */
async function findOnPhone(
  read: (groupId: string, userId: string) => Promise<QueueItem[]>,
  houseId: string,
  query: DuplicateQuery,
): Promise<DuplicateMatch[]> {
  if (!query.userId) return [];
  const { receiptHash, purchasedAt, amountCents, expenseDate } = query;
  const reasonFor = ({ id, payload }: QueueItem): DuplicateReason | null => {
    if (isAwaited(id)) return null;
    // The photo decides even where the amounts differ.
    if (receiptHash && payload.receiptHash === receiptHash) return 'image';
    // An unknown amount equals none that is stored, so without one only the photo can match here,
    // unlike in the backend search by "moment".
    if (payload.amountCents !== amountCents) return null;
    if (purchasedAt && payload.purchasedAt === purchasedAt) return 'moment';
    return payload.expenseDate === expenseDate ? 'day-amount' : null;
  };
  // A list that cannot be read counts as empty, which keeps the whole search from failing.
  const items = await read(houseId, query.userId).catch(() => []);
  const matches = items.flatMap((item) => {
    const reason = reasonFor(item);
    return reason ? [{ expense: asExpense(item), reason, onPhone: true }] : [];
  });
  return matches.sort((a, b) => SUREST_FIRST.indexOf(a.reason) - SUREST_FIRST.indexOf(b.reason));
}

const asExpense = ({ id, payload, createdAt }: QueueItem): DuplicateMatch['expense'] => ({
  id: payload.id ?? id,
  description: payload.description,
  vendor: payload.vendor ?? null,
  amount: toDollars(payload.amountCents),
  expense_date: payload.expenseDate,
  purchased_at: payload.purchasedAt ?? null,
  paid_by: payload.payerId,
  created_by: payload.createdBy,
  created_at: createdAt,
});

/** Whether the form asks before it saves. */
export function isStrongDuplicate({ reason, expense }: DuplicateMatch, amountCents: number): boolean {
  if (reason === 'image') return true;
  // The amount is compared again because the search may have run without one. An input of 1249.6
  // rounds to 1250 and matches a stored 12.50; an amount of 0 is never strong.
  return reason === 'moment' && amountCents > 0 && toCents(expense.amount) === Math.round(amountCents);
}

/** Finishes the sentence "… has". */
export function duplicateReasonLabel(reason: DuplicateReason): string {
  if (reason === 'image') return 'the same photo';
  return reason === 'moment' ? 'the same till time' : 'the same day and amount';
}

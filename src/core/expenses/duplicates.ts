import { supabase } from '@/core/backend/client';
import type { ExpenseRecord } from '@/core/records';
import { toCents, toDollars } from '@/money/money';
import { pendingExpenses } from './offline-queue';
import type { QueueItem } from './queue-items';

type DuplicateReason = 'image' | 'moment' | 'day-amount';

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
  /** The user's own, which hasn't been sent yet: it has no page to look at. */
  waits?: boolean;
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
  const waiting = await findWaiting(houseId, query).catch(() => []);
  if (waiting.length) return waiting;
  const { receiptHash, purchasedAt, amountCents, expenseDate } = query;
  const amount = amountCents && amountCents > 0 ? { amount: toDollars(amountCents) } : null;
  const searches: [DuplicateReason, Record<string, string | number>][] = [];
  if (receiptHash) searches.push(['image', { receipt_hash: receiptHash }]);
  if (purchasedAt) searches.push(['moment', { purchased_at: purchasedAt, ...amount }]);
  if (expenseDate && amount) searches.push(['day-amount', { expense_date: expenseDate, ...amount }]);
  try {
    const found = await Promise.all(
      searches.map(async ([reason, columns]) => {
        const { data } = await supabase
          .from('expenses')
          .select(
            'id, description, vendor, amount, expense_date, purchased_at, paid_by, created_by, created_at',
          )
          .eq('house_id', houseId)
          .is('deleted_at', null)
          .match(columns)
          .limit(3);
        return (data ?? []).map((expense): DuplicateMatch => ({ expense, reason }));
      }),
    );
    const matches = found.flat();
    return matches.filter(
      ({ expense }, index) => matches.findIndex((match) => match.expense.id === expense.id) === index,
    );
  } catch {
    return [];
  }
}

/** The same among what waits on the phone to be sent. */
async function findWaiting(houseId: string, query: DuplicateQuery): Promise<DuplicateMatch[]> {
  if (!query.userId) return [];
  const { receiptHash, purchasedAt, amountCents, expenseDate } = query;
  const reasonFor = ({ payload }: QueueItem): DuplicateReason | null => {
    if (receiptHash && payload.receiptHash === receiptHash) return 'image';
    if (payload.amountCents !== amountCents) return null;
    if (purchasedAt && payload.purchasedAt === purchasedAt) return 'moment';
    return payload.expenseDate === expenseDate ? 'day-amount' : null;
  };
  return (await pendingExpenses(houseId, query.userId)).flatMap((item) => {
    const reason = reasonFor(item);
    return reason ? [{ expense: asExpense(item), reason, waits: true }] : [];
  });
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

/** Whether the form asks before it saves. Nobody sees in the house's expenses what waits, so it asks sooner then. */
export function isStrongDuplicate({ reason, expense, waits }: DuplicateMatch, amountCents: number): boolean {
  if (reason === 'image' || waits) return true;
  return reason === 'moment' && amountCents > 0 && toCents(expense.amount) === Math.round(amountCents);
}

/** Finishes the sentence "… has". */
export function duplicateReasonLabel(reason: DuplicateReason): string {
  if (reason === 'image') return 'the same photo';
  return reason === 'moment' ? 'the same till time' : 'the same day and amount';
}

import { supabase } from '@/core/backend/client';
import type { ExpenseRecord } from '@/core/records';
import { toCents, toDollars } from '@/money/money';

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
};

/** What is known of an expense before it is saved. */
type DuplicateQuery = {
  receiptHash?: string | null;
  purchasedAt?: string | null;
  amountCents?: number | null;
  expenseDate?: string | null;
};

/** Expenses of the house that may be the same one, the surest first. Never fails: then there is none. */
export async function findDuplicateExpenses(
  houseId: string,
  { receiptHash, purchasedAt, amountCents, expenseDate }: DuplicateQuery,
): Promise<DuplicateMatch[]> {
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

/** Whether the form asks before it saves. */
export function isStrongDuplicate({ reason, expense }: DuplicateMatch, amountCents: number): boolean {
  if (reason === 'image') return true;
  return reason === 'moment' && amountCents > 0 && toCents(expense.amount) === Math.round(amountCents);
}

/** Finishes the sentence "… has". */
export function duplicateReasonLabel(reason: DuplicateReason): string {
  if (reason === 'image') return 'the same photo';
  return reason === 'moment' ? 'the same till time' : 'the same day and amount';
}

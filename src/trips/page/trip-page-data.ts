/*
 * Loads in one go what the trip's page shows: expenses, the user's unfinished payments and open
 * invites. The requests run side by side, and the two lists of expenses are merged into one before
 * forgetMissing gets it.
 */
import { supabase } from '@/core/backend/client';
import { thisMoment } from '@/core/data/focus-cache';
import { fetchUnsettledExpenses } from '@/core/expenses/open-period';
import { forgetMissing } from '@/core/expenses/sent-expenses';
import { fetchLastSettledExpenses } from '@/core/expenses/settled-expenses';
import { fetchOpenInvites, type HouseInviteRecord } from '@/core/invitations/group-invitations';
import type { ExpenseRecord, SettlementTransferRecord } from '@/core/records';

/** One that the user makes or gets, and that has not arrived for certain. */
export type TripPayment = Pick<SettlementTransferRecord, 'from_user' | 'to_user' | 'amount' | 'status'>;

export type TripPageData = {
  /** Newest first: the open ones, those being settled, and those settled last. */
  expenses: ExpenseRecord[];
  payments: TripPayment[];
  invites: HouseInviteRecord[];
};

export async function fetchTripPage(tripId: string, me: string): Promise<TripPageData> {
  // Taken before the requests go out, so it is never later than the lists that forgetMissing gets
  // with it.
  const began = thisMoment();
  // Only the invites may fail alone, and then count as none; any other failure rejects the whole
  // load.
  const [open, settled, payments, invites] = await Promise.all([
    fetchUnsettledExpenses(tripId, { brief: true }),
    fetchLastSettledExpenses(tripId),
    fetchPayments(tripId, me),
    fetchOpenInvites(tripId).catch((): HouseInviteRecord[] => []),
  ]);
  const all = [...open.expenses, ...settled];
  // An expense settled between the two requests can be in both lists. The later entry wins, so the
  // settled copy stays.
  const expenses = [...new Map(all.map((expense) => [expense.id, expense])).values()];
  expenses.sort((a, b) => (a.created_at < b.created_at ? 1 : a.created_at > b.created_at ? -1 : 0));
  await forgetMissing(me, tripId, began, expenses);
  return { expenses, payments, invites };
}

async function fetchPayments(tripId: string, me: string): Promise<TripPayment[]> {
  const { data } = await supabase
    .from('settlement_transfers')
    .select('from_user, to_user, amount, status')
    .eq('house_id', tripId)
    .in('status', ['pending', 'paid'])
    .or(`from_user.eq.${me},to_user.eq.${me}`)
    .throwOnError();
  return data;
}

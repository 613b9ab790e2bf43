import { fetchUnsettledExpenses } from '@/core/expenses/open-period';
import {
  fetchLastSettledExpenses,
  fetchLatestSettlement,
  fetchOutstandingTransfers,
  type OutstandingTransfer,
} from '@/core/expenses/settled-expenses';
import { fetchOpenInvites, type HouseInviteRecord } from '@/core/invitations/group-invitations';
import type { ExpenseRecord } from '@/core/records';

export type TripPageData = {
  /** Newest first: the open ones, those being settled, and those settled last. */
  expenses: ExpenseRecord[];
  /** What the user still has to pay or to get, on a trip that was reopened before everybody had paid. */
  outstanding: OutstandingTransfer[];
  invites: HouseInviteRecord[];
};

export async function fetchTripPage(tripId: string, me: string): Promise<TripPageData> {
  const [open, settled, latest, outstanding, invites] = await Promise.all([
    fetchUnsettledExpenses(tripId),
    fetchLastSettledExpenses(tripId),
    fetchLatestSettlement(tripId),
    fetchOutstandingTransfers(tripId, me),
    fetchOpenInvites(tripId).catch((): HouseInviteRecord[] => []),
  ]);
  const all = [...open.expenses, ...(latest?.expenses ?? []), ...settled];
  const expenses = [...new Map(all.map((expense) => [expense.id, expense])).values()];
  expenses.sort((a, b) => (a.created_at < b.created_at ? 1 : a.created_at > b.created_at ? -1 : 0));
  return { expenses, outstanding, invites };
}

import { fetchUnsettledExpenses } from '@/core/expenses/open-period';
import { fetchLastSettledExpenses, fetchLatestSettlement } from '@/core/expenses/settled-expenses';
import { fetchOpenInvites, type HouseInviteRecord } from '@/core/invitations/group-invitations';
import type { ExpenseRecord } from '@/core/records';

export type TripPageData = {
  /** Newest first: the open ones, those being settled, and those settled last. */
  expenses: ExpenseRecord[];
  invites: HouseInviteRecord[];
};

export async function fetchTripPage(tripId: string): Promise<TripPageData> {
  const [open, settled, latest, invites] = await Promise.all([
    fetchUnsettledExpenses(tripId),
    fetchLastSettledExpenses(tripId),
    fetchLatestSettlement(tripId),
    fetchOpenInvites(tripId).catch((): HouseInviteRecord[] => []),
  ]);
  const all = [...open.expenses, ...(latest?.expenses ?? []), ...settled];
  const expenses = [...new Map(all.map((expense) => [expense.id, expense])).values()];
  expenses.sort((a, b) => (a.created_at < b.created_at ? 1 : a.created_at > b.created_at ? -1 : 0));
  return { expenses, invites };
}

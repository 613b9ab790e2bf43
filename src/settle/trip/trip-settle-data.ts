import { fetchUnsettledExpenses } from '@/core/expenses/open-period';
import { fetchGroupBalances, type GroupBalances } from '@/core/groups/balances';
import type { ExpenseRecord, SettlementRecord } from '@/core/records';
import { todayStr } from '@/money/dates';
import { settleBlocked } from '@/money/settle-periods';
import { countRequests, countSettledExpenses, fetchSettlements } from '../settlements/settlement-data';

export type TripSettleData = {
  /** The settle-up that waits on payments. */
  open: SettlementRecord | null;
  /**
   * The one on show: the one asked for, else the open one while the next waits for it, else the latest, unless something
   * was logged since.
   */
  current: SettlementRecord | null;
  settlements: SettlementRecord[];
  /** What belongs to no settle-up, newest first. */
  unsettled: ExpenseRecord[];
  /** Unanswered requests to change one of those. */
  requests: number;
  /** How many expenses the period on show has, and what each member stands at in it. */
  expenseCount: number;
  balances: GroupBalances;
};

export async function loadTripSettle(tripId: string, asked: string | null = null): Promise<TripSettleData> {
  const [{ open, history }, { expenses: unsettled }, live, requests] = await Promise.all([
    fetchSettlements(tripId),
    fetchUnsettledExpenses(tripId),
    fetchGroupBalances(tripId),
    countRequests(tripId),
  ]);
  const settlements = [...(open ? [open] : []), ...history];
  const latest =
    settleBlocked(open, todayStr()) || unsettled.length === 0 ? (open ?? history[0] ?? null) : null;
  const current = settlements.find(({ id }) => id === asked) ?? latest;
  if (!current) {
    return {
      open,
      current,
      settlements,
      unsettled,
      requests,
      expenseCount: unsettled.length,
      balances: live,
    };
  }
  const [balances, counts] = await Promise.all([
    fetchGroupBalances(tripId, current.id),
    countSettledExpenses([current.id]),
  ]);
  const expenseCount = counts.get(current.id) ?? 0;
  return { open, current, settlements, unsettled, requests, expenseCount, balances };
}

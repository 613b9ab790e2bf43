import { fetchUnsettledExpenses } from '@/core/expenses/open-period';
import { fetchGroupBalances, type GroupBalances } from '@/core/groups/balances';
import type { ExpenseRecord, SettlementRecord } from '@/core/records';
import { countSettledExpenses, fetchSettlements } from '../settlements/settlement-data';

export type TripSettleData = {
  /** The settle-up that waits on payments. */
  open: SettlementRecord | null;
  /** The one on show: the chosen one, else the open one, else the latest, unless something was logged since. */
  current: SettlementRecord | null;
  settlements: SettlementRecord[];
  /** What belongs to no settle-up, newest first. */
  unsettled: ExpenseRecord[];
  /** How many expenses the period on show has, and what each member stands at in it. */
  expenseCount: number;
  balances: GroupBalances;
};

export async function loadTripSettle(tripId: string, chosen: string | null = null): Promise<TripSettleData> {
  const [{ open, history }, { expenses: unsettled }, live] = await Promise.all([
    fetchSettlements(tripId),
    fetchUnsettledExpenses(tripId),
    fetchGroupBalances(tripId),
  ]);
  const settlements = [...(open ? [open] : []), ...history];
  const latest = open ?? (unsettled.length === 0 ? (history[0] ?? null) : null);
  const current = settlements.find(({ id }) => id === chosen) ?? latest;
  if (!current) {
    return { open, current, settlements, unsettled, expenseCount: unsettled.length, balances: live };
  }
  const [balances, counts] = await Promise.all([
    fetchGroupBalances(tripId, current.id),
    countSettledExpenses([current.id]),
  ]);
  const expenseCount = counts.get(current.id) ?? 0;
  return { open, current, settlements, unsettled, expenseCount, balances };
}

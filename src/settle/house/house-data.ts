import { fetchUnsettledExpenses } from '@/core/expenses/open-period';
import { fetchGroupBalances, fetchSettlementBalances, type GroupBalances } from '@/core/groups/balances';
import type { ExpenseRecord } from '@/core/records';
import {
  countRequests,
  countSettledExpenses,
  fetchReopenable,
  fetchSettlements,
  type Settlements,
} from '../settlements/settlement-data';

export type HouseSettleData = Settlements & {
  /** The open period's. */
  expenses: ExpenseRecord[];
  balances: GroupBalances;
  /** Its first day. */
  since: string | null;
  /** Of the settle-ups, by id. */
  countsById: Map<string, number>;
  balancesById: Map<string, GroupBalances>;
  /** Unanswered requests to change one of its expenses. */
  requests: number;
  /** The settle-up that an admin may reopen. */
  reopenable: string | null;
};

/** Everything that a house's settle screen shows, for all its periods. */
export async function loadHouseSettle(id: string, isTrip: boolean): Promise<HouseSettleData> {
  const settlements = await fetchSettlements(id);
  const ids = [settlements.open, ...settlements.history].flatMap((settlement) => settlement?.id ?? []);
  const [unsettled, countsById, balances, balancesById, requests, reopenable] = await Promise.all([
    fetchUnsettledExpenses(id, { brief: true }),
    countSettledExpenses(ids),
    fetchGroupBalances(id),
    fetchSettlementBalances(id, ids),
    countRequests(id),
    isTrip ? null : fetchReopenable(id).catch(() => null),
  ]);
  return { ...settlements, ...unsettled, countsById, balances, balancesById, requests, reopenable };
}

/** What an earlier build of the app has kept, made up for what it lacks. */
export const settleFromPhone = (kept: Partial<HouseSettleData>): HouseSettleData => ({
  open: null,
  history: [],
  expenses: [],
  balances: new Map(),
  since: null,
  countsById: new Map(),
  balancesById: new Map(),
  requests: 0,
  reopenable: null,
  ...kept,
});

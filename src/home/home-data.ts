import { supabase } from '@/core/backend/client';
import { narrowRows } from '@/core/backend/rows';
import { thisMoment } from '@/core/data/focus-cache';
import type { ExpenseEditRecord } from '@/core/expenses/change-requests';
import { fetchHomeExpenses, type OpenPeriodSummary } from '@/core/expenses/open-period';
import { forgetMissing } from '@/core/expenses/sent-expenses';
import { isFeatureOn } from '@/core/flags/house-features';
import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { fetchGroupBalances, type GroupBalances } from '@/core/groups/balances';
import { fetchMyGroups } from '@/core/groups/groups';
import { forgetOtherTrips } from '@/core/groups/use-group';
import { fetchMyHouseInvites, type MyHouseInviteRow } from '@/core/invitations/group-invitations';
import type { ExpenseRecord, GroupRecord, SettlementRecord } from '@/core/records';
import { fetchAlerts, type HouseAlertRecord } from '@/messages';
import { fetchWaiting } from '@/settle';
import { type ActivitySources, fetchActivitySources } from './recent/recent-sources';

/** What somebody asks to change about an expense of the house. */
export type ChangeRequest = Pick<
  ExpenseEditRecord,
  'id' | 'expense_id' | 'edited_by' | 'edited_at' | 'deletes'
> & {
  expenses: Pick<ExpenseRecord, 'id' | 'description' | 'created_by' | 'paid_by' | 'house_id'>;
};

export type HomeData = OpenPeriodSummary & {
  /** The newest of the open period. */
  expenses: ExpenseRecord[];
  balances: GroupBalances;
  alerts: HouseAlertRecord[];
  changeRequests: ChangeRequest[];
  invites: MyHouseInviteRow[];
  /** The settle-ups that wait on payments, of the house and of trips; also those that stay on show. */
  unpaid: SettlementRecord[];
  trips: GroupRecord[];
  activity: ActivitySources;
  /** Some of it could not be read, and stands as it was last known. */
  incomplete: boolean;
};

const MOST_REQUESTS = 100;

const NO_HOUSE = {
  expenses: [],
  total: 0,
  count: 0,
  since: null,
  balances: new Map(),
  alerts: [],
  changeRequests: [],
};

export const homeFromPhone = (kept: Partial<HomeData>): HomeData => ({
  ...NO_HOUSE,
  unpaid: [],
  trips: [],
  invites: [],
  incomplete: false,
  ...kept,
  activity: { expenses: [], entries: [], splits: [], friends: [], ...kept.activity },
});

/**
 * All that Home cannot do without, read at once; with a house it fails only when the house's money can't be read. Of the
 * rest, what can't be read stays as it was: a trip that was missing for want of an answer would change the balance.
 */
export async function loadHomeData(
  house: GroupRecord | null,
  userId: string,
  lastKnown: () => HomeData | null = () => null,
  kept: readonly string[] = [],
): Promise<HomeData> {
  const began = thisMoment();
  let incomplete = false;
  const orLast = <Value>(read: Promise<Value[]>, last: (home: HomeData) => Value[]): Promise<Value[]> =>
    read.catch((error) => {
      const home = lastKnown();
      // An empty Home would take the place of what the phone remembers.
      if (!home && !house) throw error;
      incomplete = true;
      return home ? last(home) : [];
    });
  const trips = orLast(TRAVEL_LAUNCHED ? fetchMyTrips(userId) : Promise.resolve([]), (home) => home.trips);
  const groupIds = trips.then((mine) => [...(house ? [house.id] : []), ...mine.map(({ id }) => id)]);
  const waiting = fetchWaiting(userId, house?.id ?? null, kept);
  const everywhere = Promise.all([
    trips,
    house ? waiting : orLast(waiting, ({ unpaid }) => unpaid),
    fetchActivitySources(userId, groupIds, (read, part) => orLast(read, ({ activity }) => part(activity))),
    orLast(fetchMyHouseInvites(), ({ invites }) => invites),
  ]);
  const [ofHouse, [myTrips, unpaid, activity, invites]] = await Promise.all([
    house
      ? fetchHouseData(
          house,
          orLast(fetchChangeRequests(house.id), (home) => home.changeRequests),
        )
      : NO_HOUSE,
    everywhere,
  ]);
  if (!incomplete) await forgetMissing(userId, null, began, activity.expenses);
  return { ...ofHouse, unpaid, trips: myTrips, activity, invites, incomplete };
}

async function fetchMyTrips(userId: string): Promise<GroupRecord[]> {
  const began = thisMoment();
  const trips = await fetchMyGroups('trip');
  await forgetOtherTrips(userId, began, trips);
  return trips;
}

async function fetchHouseData(house: GroupRecord, requests: Promise<ChangeRequest[]>) {
  const [period, balances, alerts, changeRequests] = await Promise.all([
    fetchHomeExpenses(house.id),
    fetchGroupBalances(house.id),
    isFeatureOn(house, 'alerts') ? fetchAlerts(house.id, 3) : [],
    requests,
  ]);
  return { ...period, balances, alerts, changeRequests };
}

async function fetchChangeRequests(houseId: string): Promise<ChangeRequest[]> {
  const { data } = await supabase
    .from('expense_edits')
    .select(
      'id, expense_id, edited_by, edited_at, deletes:proposal->delete, expenses!inner(id, description, created_by, paid_by, house_id)',
    )
    .eq('status', 'pending')
    .eq('house_id', houseId)
    .order('edited_at', { ascending: false })
    .limit(MOST_REQUESTS)
    .throwOnError();
  return narrowRows<ChangeRequest>(data);
}

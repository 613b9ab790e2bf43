import { supabase } from '@/core/backend/client';
import { fourTimes } from '@/core/backend/twice';
import type { ExpenseRecord, GroupRecord, ProfileRecord } from '@/core/records';
import type {
  FriendSplitRecord,
  FriendSplitShareRecord,
  LedgerEntryRecord,
  LedgerFriendRecord,
} from '@/money/records';

/** How many rows the newest activity has at most. */
export const ACTIVITY_LIMIT = 8;

export type RecentExpense = Pick<
  ExpenseRecord,
  | 'id'
  | 'house_id'
  | 'amount'
  | 'description'
  | 'category'
  | 'expense_date'
  | 'created_at'
  | 'settlement_id'
  | 'paid_by'
  | 'vendor'
  | 'split_mode'
> & {
  group: Pick<GroupRecord, 'name' | 'type' | 'currency'>;
  payer: Pick<ProfileRecord, 'name' | 'avatar_url' | 'is_placeholder'> | null;
  /** The user's own, in currency units; null without one. */
  my_share: number | null;
};

export type RecentSplit = Pick<
  FriendSplitRecord,
  'id' | 'owner_id' | 'description' | 'total' | 'my_share' | 'spent_on' | 'created_at'
> & {
  shares: Pick<FriendSplitShareRecord, 'friend_id' | 'user_id' | 'display_name' | 'amount'>[];
};

export type LedgerFriend = Pick<
  LedgerFriendRecord,
  'id' | 'owner_id' | 'name' | 'linked_user_id' | 'linked_friend_id'
>;

export type ActivitySources = {
  expenses: RecentExpense[];
  entries: LedgerEntryRecord[];
  splits: RecentSplit[];
  friends: LedgerFriend[];
};

/** Makes sure of one part: what stands in its place when it can't be read. */
type Ensure = <Row>(read: Promise<Row[]>, part: (sources: ActivitySources) => Row[]) => Promise<Row[]>;

/** The newest of everything that costs the user money; what can't be read is left out, unless the caller knows better. */
export async function fetchActivitySources(
  userId: string,
  groupIds: Promise<readonly string[]>,
  ensure: Ensure = (read) => read.catch(() => []),
): Promise<ActivitySources> {
  const friends = ensure(fetchLedgerFriends(userId), ({ friends }) => friends);
  const [expenses, entries, splits] = await Promise.all([
    ensure(
      groupIds.then((ids) => fetchRecentExpenses(userId, ids)),
      ({ expenses }) => expenses,
    ),
    ensure(friends.then(fetchRecentEntries), ({ entries }) => entries),
    ensure(fetchRecentSplits(), ({ splits }) => splits),
  ]);
  return { expenses, entries, splits, friends: await friends };
}

async function fetchLedgerFriends(userId: string): Promise<LedgerFriend[]> {
  const { data } = await supabase
    .from('personal_friends')
    .select('id, owner_id, name, linked_user_id, linked_friend_id')
    .eq('owner_id', userId)
    .throwOnError();
  return data;
}

const EXPENSE =
  'id, house_id, amount, description, category, expense_date, created_at, settlement_id, paid_by, vendor, split_mode, houses!inner(name, type, currency), expense_splits(user_id, amount), payer:profiles!paid_by(name, avatar_url, is_placeholder)';

async function fetchRecentExpenses(userId: string, groupIds: readonly string[]): Promise<RecentExpense[]> {
  if (!groupIds.length) return [];
  // A plain query over several groups would sort all that they ever spent.
  const { data } = await fourTimes(() =>
    supabase
      .rpc('recent_expenses', { p_groups: groupIds })
      .select(EXPENSE)
      .eq('expense_splits.user_id', userId)
      .order('expense_date', { ascending: false })
      .order('created_at', { ascending: false })
      .limit(ACTIVITY_LIMIT)
      .throwOnError(),
  );
  return data.map(({ houses, expense_splits: [own], ...expense }) => ({
    ...expense,
    group: houses,
    my_share: own ? Number(own.amount) : null,
  }));
}

/** IOUs and payments with these friends, also those that a linked friend wrote down. */
async function fetchRecentEntries(friends: readonly LedgerFriend[]): Promise<LedgerEntryRecord[]> {
  const ids = friends.flatMap(({ id, linked_friend_id: linked }) => (linked ? [id, linked] : [id]));
  if (!ids.length) return [];
  const { data } = await supabase
    .from('personal_entries')
    .select('*')
    .in('friend_id', ids)
    .is('split_id', null)
    .order('occurred_on', { ascending: false })
    .order('created_at', { ascending: false })
    .limit(ACTIVITY_LIMIT)
    .throwOnError();
  return data;
}

/** Bills that were split with friends, the user's own and those of others. */
async function fetchRecentSplits(): Promise<RecentSplit[]> {
  const { data } = await supabase
    .from('personal_splits')
    .select(
      'id, owner_id, description, total, my_share, spent_on, created_at, shares:personal_split_shares(friend_id, user_id, display_name, amount)',
    )
    .order('id', { referencedTable: 'shares' })
    .order('spent_on', { ascending: false })
    .order('created_at', { ascending: false })
    .limit(ACTIVITY_LIMIT)
    .throwOnError();
  return data.map((split) => ({ ...split, shares: split.shares ?? [] }));
}

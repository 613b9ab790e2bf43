import { allRows } from '@/core/backend/all-rows';
import type { Answer } from '@/core/backend/answers';
import { lookUp } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import type { Row } from '@/database';
import type { Named } from '@/money/person-labels';
import type { FriendSplitRecord, LedgerEntryRecord, LedgerFriendRecord } from '@/money/records';

/** All that the user may read: beside the own rows also those of linked friends. */
export type PersonalLedger = {
  /** Oldest first. */
  friends: LedgerFriendRecord[];
  /** Newest first. */
  entries: LedgerEntryRecord[];
  /** Newest first. */
  splits: FriendSplitRecord[];
};

/** What an earlier build of the app has kept, made up for what it lacks. */
export const ledgerFromPhone = ({
  friends = [],
  entries = [],
  splits = [],
}: Partial<PersonalLedger>): PersonalLedger => ({ friends, entries, splits });

/** The whole ledger: balances are worked out on the phone. */
export async function fetchPersonalLedger(): Promise<PersonalLedger> {
  const [friends, entries, splits] = await Promise.all([
    allOnce(() => friendRows().order('created_at')),
    allOnce(() => supabase.from('personal_entries').select('*').order('occurred_on', { ascending: false })),
    allOnce(() => supabase.from('personal_splits').select('*').order('spent_on', { ascending: false })),
  ]);
  return { friends, entries, splits };
}

type Query<Row> = {
  order(column: 'id'): {
    range(from: number, to: number): { throwOnError(): PromiseLike<{ data: Row[] | null }> };
  };
};

async function allOnce<Row extends { id: string }>(query: () => Query<Row>): Promise<Row[]> {
  const rows = await allRows((from, to) => query().order('id').range(from, to).throwOnError());
  // A row written between two pages pushes another onto the next page: it would count twice.
  return [...new Map(rows.map((row) => [row.id, row])).values()];
}

/** What a friend owes the user; negative when the user owes. */
export type LedgerBalance = {
  friendId: string;
  cents: number;
  /** The day from which the balance has had its present sign. */
  since: string | null;
};

export async function fetchLedgerSummary(): Promise<LedgerBalance[]> {
  const rows = await lookUp('personal_ledger_summary');
  return rows.map(({ friend_id, cents, since }) => ({ friendId: friend_id, cents: Number(cents), since }));
}

const friendRows = () => supabase.from('personal_friends').select('*');

/** The user's row for an account with which the ledger is shared. */
export async function fetchLinkedFriend(ownerId: string, userId: string): Promise<LedgerFriendRecord | null> {
  const { data } = await friendRows()
    .eq('owner_id', ownerId)
    .eq('linked_user_id', userId)
    .maybeSingle()
    .throwOnError();
  return data;
}

/** The people in the user's ledger, oldest first. */
export const fetchMyFriends = (ownerId: string) =>
  allRows<LedgerFriendRecord>((from, to) =>
    friendRows().eq('owner_id', ownerId).order('created_at').order('id').range(from, to).throwOnError(),
  );

/** Whether two rows of the user's have a share in the same bill: then they are two people. */
export async function areInOneBill(one: string, other: string): Promise<boolean> {
  const { data } = await supabase
    .from('personal_splits')
    .select('id, one:personal_split_shares!inner(id), other:personal_split_shares!inner(id)')
    .eq('one.friend_id', one)
    .eq('other.friend_id', other)
    .limit(1)
    .throwOnError();
  return data.length > 0;
}

/** What the people in the user's ledger are called; a page does without when it can't be read. */
export async function fetchFriendNames(ownerId: string): Promise<Named[]> {
  const { data } = await supabase.from('personal_friends').select('id, name').eq('owner_id', ownerId);
  return data ?? [];
}

/** One unlinking of a shared ledger; `history` has the shared entries as they stood. */
export type LedgerUnlinkRecord = Pick<
  Row<'personal_unlinks'>,
  'id' | 'actor_friend_id' | 'other_friend_id' | 'created_at' | 'history'
>;

/**
 * The last one with the person whom the row is about now: somebody else may have opened its first link. The ids come from a
 * row of the ledger, never from outside: they go into a filter as they are.
 */
export async function fetchLatestUnlink({
  id,
  linked_user_id,
  unlinked_user_id,
}: LedgerFriendRecord): Promise<LedgerUnlinkRecord | null> {
  const account = linked_user_id ?? unlinked_user_id;
  if (!account) return null;
  const { data } = await supabase
    .from('personal_unlinks')
    .select('id, actor_friend_id, other_friend_id, created_at, history')
    .or(`actor_friend_id.eq.${id},other_friend_id.eq.${id}`)
    .or(`actor_user.eq.${account},other_user.eq.${account}`)
    .order('created_at', { ascending: false })
    .limit(1)
    .throwOnError();
  return data[0] ?? null;
}

/** Where an IOU came from that was a settle-up transfer before. */
export type SettleUpIou = {
  transferId: string;
  status: string | null;
  settlementId: string | null;
  groupId: string | null;
  groupName: string | null;
  groupType: 'house' | 'trip' | null;
  /** One of the two has left the group: then the IOU can't be undone there either. */
  stays: boolean;
};

/** By entry; entries that came from no settle-up are missing. */
export async function fetchSettleUpIous(entryIds: readonly string[]): Promise<Map<string, SettleUpIou>> {
  if (!entryIds.length) return new Map();
  const { data } = await supabase
    .from('personal_entries')
    .select(
      `id, settlement_transfer_id, settlement_transfers(
        status, from_user, to_user,
        settlements(id, house_id, houses(name, type, house_members(user_id, left_at)))
      )`,
    )
    .in('id', [...entryIds])
    .not('settlement_transfer_id', 'is', null)
    .throwOnError();
  return new Map(
    data.map(({ id, settlement_transfer_id, settlement_transfers: transfer }) => {
      const settlement = transfer?.settlements;
      const isIn = (person: string) =>
        settlement?.houses?.house_members.some(({ user_id, left_at }) => user_id === person && !left_at);
      return [
        id,
        {
          transferId: settlement_transfer_id,
          status: transfer?.status ?? null,
          settlementId: settlement?.id ?? null,
          groupId: settlement?.house_id ?? null,
          groupName: settlement?.houses?.name ?? null,
          groupType: settlement?.houses?.type ?? null,
          // Whoever has left may not see the payment.
          stays: !(transfer && isIn(transfer.from_user) && isIn(transfer.to_user)),
        },
      ];
    }),
  );
}

/** Somebody asks the user to share a ledger. */
export type IncomingLedgerInvite = Answer<'my_ledger_invites'>[number];

export const fetchLedgerInvites = (): Promise<IncomingLedgerInvite[]> => lookUp('my_ledger_invites');

import type { Answer } from '@/core/backend/answers';
import { ask, lookUp } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { doneOnce } from '@/core/backend/lost-answers';
import { failureWords } from '@/core/problems';
import { notifyHouse } from '@/core/push/notify';
import {
  appendPage,
  cursorAfter,
  isLastPage,
  LEDGER_PAGE_SIZE,
  type LedgerCursor,
} from '@/money/ledger-paging';
import type { DirectLedgerRow, LedgerFriendRecord } from '@/money/records';

/** One page of the ledger with one person, newest first; without a cursor the first. */
export async function fetchDirectLedgerPage(
  friendId: string,
  cursor: LedgerCursor | null,
  pageSize = LEDGER_PAGE_SIZE,
): Promise<DirectLedgerRow[]> {
  const rows = await lookUp('direct_ledger_page', {
    p_friend: friendId,
    p_before_occurred_on: cursor?.occurredOn ?? null,
    p_before_created_at: cursor?.createdAt ?? null,
    p_before_id: cursor?.id ?? null,
    p_limit: pageSize,
  });
  return rows.map(normalise);
}

/** Large numbers of the database may arrive as text. */
const normalise = (row: DirectLedgerRow): DirectLedgerRow => ({
  ...row,
  signed_cents: Number(row.signed_cents),
  balance_after_cents: Number(row.balance_after_cents),
  split_total: row.split_total === null ? null : Number(row.split_total),
});

const WHOLE_LEDGER_PAGE = 100;

/** All lines, or the newest of them. */
export async function fetchWholeDirectLedger(friendId: string, most = Infinity): Promise<DirectLedgerRow[]> {
  let rows: DirectLedgerRow[] = [];
  for (;;) {
    const size = Math.min(most - rows.length, WHOLE_LEDGER_PAGE);
    const page = await fetchDirectLedgerPage(friendId, cursorAfter(rows), size);
    rows = appendPage(rows, page);
    if (isLastPage(page, size) || rows.length >= most) return rows;
  }
}

export type DirectLedgerBalance = {
  /** Positive when the friend owes the user. */
  balanceCents: number;
  /** The day of the first line. */
  firstOn: string | null;
  rowCount: number;
};

export async function fetchDirectLedgerBalance(friendId: string): Promise<DirectLedgerBalance> {
  const rows = await lookUp('direct_ledger_balance', { p_friend: friendId });
  const [row] = rows;
  return {
    balanceCents: Number(row?.balance_cents ?? 0),
    firstOn: row?.first_on ?? null,
    rowCount: Number(row?.row_count ?? 0),
  };
}

export type GroupTogetherRow = Answer<'groups_together'>[number];

/** The houses and trips that the user shares with an account. */
export async function fetchGroupsTogether(userId: string): Promise<GroupTogetherRow[]> {
  const groups = await lookUp('groups_together', { p_user: userId });
  return groups.map((group) => ({ ...group, member_count: Number(group.member_count) }));
}

// The user's row for a person

const friends = () => supabase.from('personal_friends').select('*');

/** Also by the id of a row that has become part of it. `friendId` goes into a filter as it is: it must be a UUID. */
export async function fetchOwnFriendRow(friendId: string): Promise<LedgerFriendRecord | null> {
  const { data } = await friends()
    .or(`id.eq.${friendId},former_ids.cs.{${friendId}}`)
    .maybeSingle()
    .throwOnError();
  return data;
}

/** The user's row for an account, also for one that has been deleted. `userId` goes into a filter: it must be a UUID. */
export async function fetchLedgerRowForUser(
  viewerId: string,
  userId: string,
): Promise<LedgerFriendRecord | null> {
  const { data } = await friends()
    .eq('owner_id', viewerId)
    .or(`person.eq.${userId},unlinked_user_id.eq.${userId}`)
    .order('person') // what has none comes last
    .order('created_at')
    .limit(1)
    .maybeSingle()
    .throwOnError();
  return data;
}

const openInvites = <Columns extends string>(columns: Columns) =>
  supabase
    .from('personal_invites')
    .select(columns)
    .is('accepted_at', null)
    .is('declined_at', null)
    .gt('expires_at', new Date().toISOString());

export type OpenLedgerInvite = { byEmail: boolean };

/** What was sent to the person of a row and waits for an answer. Codes to pass on don't count. */
export async function fetchOpenInvite(friendId: string): Promise<OpenLedgerInvite | null> {
  const { data } = await openInvites('to_user, to_email')
    .eq('from_friend', friendId)
    .or('to_user.not.is.null,to_email.not.is.null')
    .throwOnError();
  return data.length ? { byEmail: data.some(({ to_email }) => to_email) } : null;
}

// Reminders

/** Asks a linked friend to pay; answers when that was. */
export async function remindFriend(friendId: string): Promise<string> {
  const reminder = await doneOnce(`remind_friend ${friendId}`, ['WR001'], () =>
    ask('remind_friend', { p_friend: friendId }),
  );
  if (reminder) notifyHouse({ event: 'ledger.reminded', id: reminder.id });
  return reminder?.created_at ?? new Date().toISOString();
}

export const remindErrorMessage = (error: unknown) =>
  failureWords(error, 'Could not send the reminder. Try again.');

export async function fetchLastReminder(viewerId: string, userId: string): Promise<string | null> {
  const { data } = await supabase
    .from('ledger_reminders')
    .select('created_at')
    .eq('from_user', viewerId)
    .eq('to_user', userId)
    .order('created_at', { ascending: false })
    .limit(1)
    .maybeSingle()
    .throwOnError();
  return data?.created_at ?? null;
}

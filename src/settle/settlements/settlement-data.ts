import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { narrowRow, narrowRows } from '@/core/backend/rows';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { fetchGroupBalances, type GroupBalances } from '@/core/groups/balances';
import { fetchIouBlockers } from '@/core/payments/transfer-data';
import { discardPhotos } from '@/core/photos/discard-photos';
import { WordedError } from '@/core/problems';
import { drainNotifications, notifyHouse } from '@/core/push/notify';
import type { SettlementRecord } from '@/core/records';
import { todayStr } from '@/money/dates';
import { toCents } from '@/money/money';
import { isDone, readyToClose } from '@/money/settle-periods';
import { minTransfers } from '@/money/transfers';

/** By member, in cents: positive for whoever is owed money. */
type BalanceCents = Map<string, number>;

export type Settlements = {
  /** The one that waits on payments; a group has one at most. */
  open: SettlementRecord | null;
  /** The others, the latest first. One in which somebody still has to pay counts as open too. */
  history: SettlementRecord[];
};

const WITH_TRANSFERS = '*, settlement_transfers(*)';

const settlementsOf = (groupId: string, status: SettlementRecord['status']) =>
  supabase.from('settlements').select(WITH_TRANSFERS).eq('house_id', groupId).eq('status', status);

/** The open settle-up, so many of the others, and all older ones in which somebody still has to pay. */
export async function fetchSettlements(groupId: string, history = 12): Promise<Settlements> {
  const [open, closed, unpaid] = await Promise.all([
    settlementsOf(groupId, 'open').maybeSingle().throwOnError(),
    history > 0
      ? settlementsOf(groupId, 'closed')
          .order('end_date', { ascending: false })
          .order('created_at', { ascending: false })
          .limit(history)
          .throwOnError()
      : null,
    history > 0 ? fetchUnpaid(groupId) : [],
  ]);
  const latest = narrowRows<SettlementRecord>(closed?.data ?? []);
  const older = unpaid.filter(({ id }) => !latest.some((settlement) => settlement.id === id));
  return { open: narrowRow<SettlementRecord>(open.data), history: [...latest, ...older].map(asItStands) };
}

async function fetchUnpaid(groupId: string): Promise<SettlementRecord[]> {
  const { data } = await supabase
    .from('settlements')
    .select(`${WITH_TRANSFERS}, pending:settlement_transfers!inner(id)`)
    .eq('house_id', groupId)
    .eq('status', 'closed')
    .eq('pending.status', 'pending')
    .order('end_date', { ascending: false })
    .throwOnError();
  return narrowRows<SettlementRecord>(data);
}

/**
 * What waits on payments: the house's settle-up, and all others in which the user still has to pay or to get something.
 * With them those in `kept`, also when they are paid up.
 */
export async function fetchWaiting(
  userId: string,
  houseId: string | null,
  kept: readonly string[] = [],
): Promise<SettlementRecord[]> {
  const named = [
    ...(houseId ? [`and(house_id.eq.${houseId},status.eq.open)`] : []),
    ...(kept.length ? [`id.in.(${kept.join()})`] : []),
  ];
  const [first, mine] = await Promise.all([
    named.length
      ? supabase.from('settlements').select(WITH_TRANSFERS).or(named.join()).throwOnError()
      : { data: [] },
    supabase
      .from('settlements')
      .select(`${WITH_TRANSFERS}, mine:settlement_transfers!inner(id)`)
      .eq('mine.status', 'pending')
      .or(`from_user.eq.${userId},to_user.eq.${userId}`, { referencedTable: 'mine' })
      .order('created_at')
      .throwOnError(),
  ]);
  const all = narrowRows<SettlementRecord>([...first.data, ...mine.data]);
  return [...new Map(all.map((settlement) => [settlement.id, settlement])).values()];
}

/** The backend calls one settle-up at a time open. */
const asItStands = (settlement: SettlementRecord): SettlementRecord =>
  settlement.settlement_transfers?.some((transfer) => !isDone(transfer))
    ? { ...settlement, status: 'open' }
    : settlement;

/** How many expenses each of these settle-ups holds. */
export async function countSettledExpenses(settlementIds: readonly string[]): Promise<Map<string, number>> {
  const { data } = await supabase
    .from('settlements')
    .select('id, expenses(count)')
    .in('id', settlementIds)
    .throwOnError();
  return new Map(data.map(({ id, expenses: [counted] }) => [id, counted!.count]));
}

/**
 * How many requests to change the group's open expenses wait for an answer. About somebody who joined late, each person
 * who decides has one.
 */
export async function countRequests(groupId: string): Promise<number> {
  const [{ count }, { data: lateJoins }] = await Promise.all([
    supabase
      .from('expense_edits')
      .select('id, expenses!inner(id)', { count: 'exact', head: true })
      .eq('house_id', groupId)
      .eq('status', 'pending')
      .throwOnError(),
    supabase
      .from('late_joins')
      .select('user_id, approver')
      .eq('house_id', groupId)
      .eq('declined', false)
      .throwOnError(),
  ]);
  return (count ?? 0) + new Set(lateJoins.map(({ user_id, approver }) => `${user_id} ${approver}`)).size;
}

/**
 * The one settle-up that may be reopened: the newest, unless it is older than the last reopening, or has an IOU that
 * stays in its ledger.
 */
export async function fetchReopenable(groupId: string): Promise<string | null> {
  const [{ data: newest }, { data: reopened }] = await Promise.all([
    supabase
      .from('settlements')
      .select('id, created_at, settlement_transfers(id, status)')
      .eq('house_id', groupId)
      .order('created_at', { ascending: false })
      .order('id', { ascending: false })
      .limit(1)
      .maybeSingle()
      .throwOnError(),
    supabase
      .from('settlement_reopens')
      .select('reopened_at')
      .eq('house_id', groupId)
      .order('reopened_at', { ascending: false })
      .limit(1)
      .maybeSingle()
      .throwOnError(),
  ]);
  if (!newest) return null;
  const tooOld = reopened && Date.parse(reopened.reopened_at) >= Date.parse(newest.created_at);
  if (tooOld) return null;
  const ious = newest.settlement_transfers.filter(({ status }) => status === 'iou');
  const blockers = ious.length ? await fetchIouBlockers(newest.id) : null;
  return ious.some(({ id }) => blockers?.get(id)) ? null : newest.id;
}

export const balanceMap = (balances: GroupBalances): BalanceCents =>
  new Map([...balances].map(([userId, { balance_cents }]) => [userId, balance_cents]));

/** Turns the open period into a settle-up, planned from the balances of this moment; answers its id. */
export async function lockInSettlement(groupId: string): Promise<string | null> {
  return cutSettlement(groupId, balanceMap(await fetchGroupBalances(groupId)), false);
}

/**
 * Makes a trip's open settle-up anew from all expenses, those logged since included. What was paid in it stays paid:
 * the new payments are for what is left.
 */
export async function recalculateTripSettlement(groupId: string): Promise<string | null> {
  const { data: open } = await settlementsOf(groupId, 'open').maybeSingle().throwOnError();
  if (!open) throw new WordedError('There is no settle-up to recalculate.');
  const [live, locked] = await Promise.all([
    fetchGroupBalances(groupId),
    fetchGroupBalances(groupId, open.id),
  ]);
  const all = balanceMap(live);
  const add = (userId: string, cents: number) => all.set(userId, (all.get(userId) ?? 0) + cents);
  for (const [userId, cents] of balanceMap(locked)) add(userId, cents);
  for (const transfer of open.settlement_transfers ?? []) {
    if (!isDone(transfer)) continue;
    add(transfer.from_user, toCents(transfer.amount));
    add(transfer.to_user, -toCents(transfer.amount));
  }
  return cutSettlement(groupId, all, true);
}

async function cutSettlement(
  groupId: string,
  balances: BalanceCents,
  recalculate: boolean,
): Promise<string | null> {
  const plan = {
    p_group: groupId,
    p_end: todayStr(),
    p_transfers: minTransfers(balances).map(({ from, to, amountCents }) => ({
      from_user: from,
      to_user: to,
      amount_cents: amountCents,
    })),
    p_recalculate: recalculate,
  };
  const cut = await twice(() => ask('cut_settlement', plan));
  // Also when nothing was left to do: a try whose answer got lost may have done it a moment ago.
  dataChanged();
  if (!cut) return null;
  if (cut.expired_edits?.length) void drainNotifications();
  discardPhotos('receipts', cut.photo_cleanup ?? []);
  if (cut.settlement_id) {
    notifyHouse({ event: cut.closed ? 'settlement.closed' : 'settlement.locked', id: cut.settlement_id });
  }
  return cut.settlement_id ?? null;
}

/** Does nothing when the backend finds that it isn't paid up, or has closed it already. */
export async function closeSettlement(settlement: SettlementRecord): Promise<void> {
  if (!readyToClose(settlement)) throw new WordedError('Every transfer has to be confirmed first.');
  const closed = await twice(() => ask('close_settlement_if_ready', { p_settlement: settlement.id }));
  dataChanged();
  if (closed === true) notifyHouse({ event: 'settlement.closed', id: settlement.id });
}

/** Puts a settle-up's expenses back into the open period. */
export async function reopenSettlement(settlementId: string): Promise<void> {
  const reopened = await twice(() => ask('reopen_settlement', { p_settlement: settlementId }));
  dataChanged();
  // Without an answer it had been reopened before.
  if (reopened) notifyHouse({ event: 'settlement.reopened', id: reopened.reopen_id });
}

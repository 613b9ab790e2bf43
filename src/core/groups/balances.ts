import type { Arguments } from '@/core/backend/answers';
import { lookUp } from '@/core/backend/ask';

/** What one member paid, what their shares come to, and the difference: positive when the member is owed money. */
export type MemberBalance = {
  user_id: string;
  paid_cents: number;
  share_cents: number;
  balance_cents: number;
  /** The settle-up that the row belongs to. */
  settlement_id?: string | null;
};

/** By member. */
export type GroupBalances = Map<string, MemberBalance>;

/** The user's standing on one trip, and what everybody spent on it. */
export type TripMoney = { cents: number; spentCents: number };

/** The balances of the open period, or those locked into one settle-up. */
export async function fetchGroupBalances(
  groupId: string,
  settlementId: string | null = null,
): Promise<GroupBalances> {
  const rows = await fetchRows({ p_group: groupId, p_settlement: settlementId });
  return new Map(rows.map((row) => [row.user_id, row]));
}

/** The balances of several settle-ups at once, by settle-up. */
export async function fetchSettlementBalances(
  groupId: string,
  settlementIds: string[],
): Promise<Map<string, GroupBalances>> {
  const settlements = new Map<string, GroupBalances>();
  if (!settlementIds.length) return settlements;
  for (const row of await fetchRows({ p_group: groupId, p_settlements: settlementIds })) {
    const id = row.settlement_id as string;
    settlements.set(id, (settlements.get(id) ?? new Map()).set(row.user_id, row));
  }
  return settlements;
}

export const balanceCentsOf = (balances: GroupBalances, userId: string) =>
  balances.get(userId)?.balance_cents ?? 0;

/** By trip. */
export async function fetchMyTripMoney(): Promise<Map<string, TripMoney>> {
  const rows = await lookUp('my_trip_money');
  return new Map(
    rows.map((row) => [
      row.group_id,
      { cents: Number(row.balance_cents), spentCents: Number(row.spent_cents) },
    ]),
  );
}

/** Large sums can arrive as text. */
async function fetchRows(args: Arguments<'group_balances'>): Promise<MemberBalance[]> {
  const rows = await lookUp('group_balances', args);
  return rows.map((row) => ({
    ...row,
    paid_cents: Number(row.paid_cents),
    share_cents: Number(row.share_cents),
    balance_cents: Number(row.balance_cents),
  }));
}

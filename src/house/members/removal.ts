import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { balanceCentsOf, fetchGroupBalances } from '@/core/groups/balances';
import { notifyHouse } from '@/core/push/notify';
import type { SettlementTransferRecord } from '@/core/records';
import { outstandingCents } from '@/money/transfers';

/** What a member's departure would leave open, in whole cents: positive amounts are owed to them. */
export type MemberMoney = {
  balance: number;
  pending: number;
  /** A payment is left to make, which others may even out in the sum. */
  unpaid: boolean;
};

type Transfer = Pick<SettlementTransferRecord, 'from_user' | 'to_user' | 'amount'>;

export const isClear = ({ balance, pending, unpaid }: MemberMoney) =>
  Math.abs(balance) < 1 && Math.abs(pending) < 1 && !unpaid;

/** What is open between the house and each of its members. */
export async function fetchOpenMoney(houseId: string): Promise<(userId: string) => MemberMoney> {
  const [balances, transfers] = await Promise.all([fetchGroupBalances(houseId), fetchOpenTransfers(houseId)]);
  return (userId) => ({
    balance: balanceCentsOf(balances, userId),
    pending: pendingCents(transfers, userId),
    unpaid: transfers.some(({ from_user, to_user }) => [from_user, to_user].includes(userId)),
  });
}

/** What the payments still to be made bring a member, or cost them. */
const pendingCents = (transfers: readonly Transfer[], userId: string): number =>
  outstandingCents(transfers, 'to_user', userId) - outstandingCents(transfers, 'from_user', userId);

async function fetchOpenTransfers(houseId: string): Promise<Transfer[]> {
  const { data } = await supabase
    .from('settlement_transfers')
    .select('from_user, to_user, amount')
    .eq('house_id', houseId)
    .eq('status', 'pending')
    .throwOnError();
  return data;
}

/** Takes a member out of the house, and tells them. Somebody who has left already is gone too. */
export async function removeMember(houseId: string, userId: string): Promise<void> {
  const { data } = await twice(() =>
    supabase
      .from('house_members')
      .update({ left_at: new Date().toISOString() })
      .eq('house_id', houseId)
      .eq('user_id', userId)
      .is('left_at', null)
      .select('id')
      .maybeSingle()
      .throwOnError(),
  );
  if (data) notifyHouse({ event: 'member.removed', id: data.id });
  dataChanged();
}

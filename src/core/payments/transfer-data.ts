import type { Answer } from '@/core/backend/answers';
import { ask, lookUp } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { doneOnce } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { WordedError } from '@/core/problems';
import { notifyHouse } from '@/core/push/notify';
import type { SettlementTransferRecord } from '@/core/records';
import { todayStr } from '@/money/dates';
import type { TransferStatus } from '@/money/records';
import { transferStatusError } from './transfer-status-error';

type Transfer = SettlementTransferRecord;

/** A payment that no settle-up shows the user: their own, or one to `receiver_name`, for whom they speak. */
export type PaymentToCheck = Answer<'payments_to_check'>[number];

export const fetchPaymentsToCheck = (): Promise<PaymentToCheck[]> => lookUp('payments_to_check');

// Each step takes the transfer as the screen has it; most answer it as the backend has it then.

export async function markPaid(transfer: Transfer | PaymentToCheck): Promise<Transfer> {
  const paid = await setTransferStatus(transfer, 'paid', 'Only the person paying it can mark it paid.');
  notifyHouse({ event: 'transfer.paid', id: transfer.id });
  await announceIfClosed(transfer.settlement_id);
  return paid;
}

export const undoPaid = (transfer: Transfer | PaymentToCheck) =>
  setTransferStatus(transfer, 'pending', 'Only the person who marked it paid can undo it.');

export async function markReceived(transfer: Transfer | PaymentToCheck): Promise<Transfer> {
  const refusal = 'Only the person who is owed the money can mark it received.';
  const received = await setTransferStatus(transfer, 'received', refusal);
  if (transfer.status === 'pending') {
    notifyHouse({ event: 'transfer.paid', id: transfer.id });
    await announceIfClosed(transfer.settlement_id);
  }
  return received;
}

const NOT_ARRIVED_REFUSAL = 'Only the person who is owed the money can say it hasn’t arrived.';

/** The payer says paid, but nothing came. */
export async function markNotPaid(transfer: Transfer | PaymentToCheck): Promise<Transfer> {
  const flagged = await setTransferStatus(transfer, 'pending', NOT_ARRIVED_REFUSAL);
  notifyHouse({ event: 'transfer.flagged', id: transfer.id });
  return flagged;
}

/** Takes back that it has arrived. The payer hears of it if they had said that they paid. */
export async function markNotReceived(transfer: Transfer): Promise<Transfer> {
  const pending = await setTransferStatus(transfer, 'pending', NOT_ARRIVED_REFUSAL);
  if (transfer.paid_by === transfer.from_user) notifyHouse({ event: 'transfer.flagged', id: transfer.id });
  return pending;
}

/** Moves what is left to pay into the two people's ledger; with `nowCents`, what is left after that part. */
export async function moveToIou(transfer: Transfer, nowCents: number | null = null): Promise<void> {
  await doneOnce(`move_transfer_to_iou ${transfer.id} ${nowCents}`, ['WV008'], () =>
    ask('move_transfer_to_iou', {
      p_transfer: transfer.id,
      p_now_cents: nowCents,
      p_today: todayStr(),
      p_amount: transfer.amount,
    }),
  );
  dataChanged();
  notifyHouse({ event: 'transfer.iou', id: transfer.id });
  await announceIfClosed(transfer.settlement_id);
}

/** Moves what somebody who has left never paid into the receiver's own ledger; the settle-up is done with it. */
export async function moveToLedger(transfer: Transfer): Promise<Transfer> {
  const moved = await twice(() =>
    ask('move_transfer_to_ledger', { p_transfer: transfer.id, p_today: todayStr() }),
  );
  dataChanged();
  await announceIfClosed(transfer.settlement_id);
  return moved;
}

export async function undoIou(transfer: Transfer): Promise<Transfer> {
  const pending = await twice(() => ask('end_transfer_iou', { p_transfer: transfer.id }));
  dataChanged();
  return pending;
}

export async function refuseIou(transfer: Transfer): Promise<Transfer> {
  const pending = await undoIou(transfer);
  notifyHouse({ event: 'transfer.iou_refused', id: transfer.id });
  return pending;
}

/** Reminds the payer. */
export async function nudgeTransfer(transfer: Transfer): Promise<void> {
  await doneOnce(`nudge_transfer ${transfer.id}`, ['WV011'], () =>
    ask('nudge_transfer', { p_transfer: transfer.id, p_today: todayStr() }),
  );
  notifyHouse({ event: 'transfer.nudge', id: transfer.id });
}

/** Why a transfer can't become an IOU, or an IOU can't be undone, by transfer; null where it can. */
export type IouBlockers = ReadonlyMap<string, string | null>;

export async function fetchIouBlockers(settlementId: string): Promise<IouBlockers> {
  const rows = await lookUp('transfer_iou_options', { p_settlement: settlementId });
  return new Map(rows.map(({ transfer_id, blocker }) => [transfer_id, blocker]));
}

/**
 * Throws an error whose message is for the user. Parts of a payment join again when they are taken back: a step counts
 * for the amount that its user saw, or else for none.
 */
async function setTransferStatus(
  { id, amount }: Pick<Transfer, 'id' | 'amount'>,
  status: TransferStatus,
  refusal: string,
): Promise<Transfer> {
  const save = () =>
    supabase
      .from('settlement_transfers')
      .update({ status })
      .eq('id', id)
      // Sent again after a lost answer, it may have joined by now.
      .or(`amount.eq.${amount},status.eq.${status}`)
      .select()
      .maybeSingle<Transfer>()
      .throwOnError();
  const { data } = await twice(save).catch((error) => {
    throw new WordedError(transferStatusError(error, refusal), error);
  });
  // The backend's row rules answer a forbidden change with no row at all.
  if (!data) throw new WordedError(refusal, { code: '42501' });
  dataChanged();
  return data;
}

/** The backend closes a settle-up with its last payment; the others are to hear of it. */
async function announceIfClosed(settlementId: string | null): Promise<void> {
  if (!settlementId) return;
  try {
    const { data } = await supabase.from('settlements').select('status').eq('id', settlementId).maybeSingle();
    if (data?.status === 'closed') notifyHouse({ event: 'settlement.closed', id: settlementId });
  } catch {
    // Whoever misses the news sees it in the app.
  }
}

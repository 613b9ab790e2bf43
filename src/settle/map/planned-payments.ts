import type { SettlementRecord, SettlementTransferRecord } from '@/core/records';

/**
 * What people were to pay when this was locked in, for pictures of who pays whom. What was paid before a period was
 * reopened, or a trip calculated anew, still counts, but must not be asked for twice. Where nothing else had to be paid,
 * that is what there is to show.
 */
export function plannedPayments(
  settlement: Pick<SettlementRecord, 'created_at'> | null,
  transfers: readonly SettlementTransferRecord[],
): readonly SettlementTransferRecord[] {
  if (!settlement) return transfers;
  const lockedIn = Date.parse(settlement.created_at);
  const planned = transfers.filter(
    ({ status, paid_at, iou_at }) =>
      status === 'pending' || Date.parse((status === 'iou' ? iou_at : paid_at) ?? '') >= lockedIn,
  );
  return planned.length > 0 ? planned : transfers;
}

/** An IOU that a settle-up moved into the ledger: it can only be changed in that settle-up. */
import type { LedgerEntryRecord } from './records';

type Origin = {
  settlementId?: string | null;
  groupId?: string | null;
  groupName?: string | null;
  groupType?: string | null;
  stays?: boolean;
};

/** True while the IOU stands; `transferStatus` is that of the payment it came from, if known. */
export function isSettleUpIou(
  entry: Pick<LedgerEntryRecord, 'settlement_transfer_id'>,
  transferStatus?: string | null,
): boolean {
  return !!entry.settlement_transfer_id && (transferStatus ?? 'iou') === 'iou';
}

export function settleUpHref({ settlementId, groupId, groupType }: Origin): string | null {
  if (!groupId || (groupType !== 'house' && groupType !== 'trip')) return null;
  const page = groupType === 'trip' ? 'trip-settle' : 'settle';
  return `/${page}?group=${groupId}${settlementId ? `&settlement=${settlementId}` : ''}`;
}

export function settleUpIouCaption({ groupName }: Origin): string {
  // "The Lemon Tree" brings its own article.
  const name = groupName?.trim().replace(/^the\s+/i, '');
  return name ? `From the ${name} settle-up` : 'From a settle-up';
}

export function settleUpIouExplainer(origin: Origin): string {
  const advice = origin.stays
    ? 'One of you has left, so it stays in your ledger.'
    : settleUpHref(origin)
      ? 'To change it, undo the IOU there.'
      : 'It can only be changed there, not here.';
  return `${settleUpIouCaption(origin)}. ${advice}`;
}

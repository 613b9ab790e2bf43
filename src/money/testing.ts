import type { DirectLedgerRow, SettlementTransferRecord } from './records';

/** An unpaid payment. */
export const unpaidTransfer: SettlementTransferRecord = {
  id: 't1',
  settlement_id: 's1',
  from_user: 'ben',
  to_user: 'ada',
  amount: 20,
  status: 'pending',
  paid_at: null,
  paid_by: null,
  received_at: null,
  flagged_at: null,
  flagged_by: null,
  refused_at: null,
  iou_at: null,
};

/** The viewer's first IOU with a friend, who owes them. */
export const firstIou: DirectLedgerRow = {
  id: 'iou',
  kind: 'they_owe',
  source: 'entry',
  note: null,
  method: null,
  photo_path: null,
  occurred_on: '2024-03-05',
  created_at: '2024-03-05T10:00:00Z',
  signed_cents: 5000,
  balance_after_cents: 5000,
  mine: true,
  split_id: null,
  split_description: null,
  split_total: null,
  split_ways: null,
};

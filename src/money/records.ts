/**
 * Rows of the backend as the app reads them. Money columns hold currency units with two decimals, days are texts
 * like "2025-03-05", moments are ISO timestamps in UTC. What some reads leave out is optional.
 */

export type SplitMode = 'equal' | 'selected' | 'shares' | 'custom' | 'prorated';

export type ExpenseRecord = {
  id: string;
  house_id: string;
  paid_by: string;
  created_by: string;
  description: string;
  amount: number;
  expense_date: string;
  category: string | null;
  split_mode: SplitMode;
  /** Null while the expense lies in the open period. */
  settlement_id: string | null;
  created_at: string;
  vendor?: string | null;
  purchased_at?: string | null;
  receipt_path?: string | null;
  receipt_hash?: string | null;
  split_weights?: Record<string, number> | null;
  split_days?: DaysHome | null;
  service_period_start?: string | null;
  service_period_end?: string | null;
  deleted_at?: string | null;
  expense_splits?: ExpenseSplitRecord[];
  expense_items?: Pick<ExpenseItemRecord, 'name'>[];
};

/** What a bill split by days at home was split by. */
export type DaysHome = { period_days: number; home: Record<string, number> };

/** A member without a share has no row. */
export type ExpenseSplitRecord = { user_id: string; amount: number };

export type ExpenseItemRecord = {
  id: string;
  expense_id: string;
  name: string;
  /** Of the whole line; negative for a discount. */
  price: number;
  /** The line belongs to its owners, or to the payer when it names none. */
  is_personal: boolean;
  /** The only owner of lines saved before there could be several. */
  personal_user_id: string | null;
  personal_user_ids: string[] | null;
  /** How many of the line's units each owner takes, in the order of the owners. */
  owner_units: number[] | null;
  source: 'scan' | 'edited' | 'manual';
  quantity: number | string | null;
  unit_price: number | null;
  unit: 'kg' | 'l' | null;
};

/** What the money rules need to know of a member of a group. */
export type MembershipRow = { user_id: string; left_at: string | null };

export type SettlementRecord = {
  id: string;
  house_id: string;
  start_date: string | null;
  end_date: string | null;
  month: string | null;
  /** "open" is locked in and waiting on payments. */
  status: 'open' | 'closed';
  created_at: string;
  closed_at?: string | null;
  settlement_transfers?: SettlementTransferRecord[];
};

export type TransferStatus = 'pending' | 'paid' | 'received' | 'iou';

export type SettlementTransferRecord = {
  id: string;
  settlement_id: string;
  from_user: string;
  to_user: string;
  amount: number;
  status: TransferStatus;
  paid_at: string | null;
  paid_by: string | null;
  received_at: string | null;
  /** The receiver said that it has not arrived. */
  flagged_at: string | null;
  flagged_by: string | null;
  /** The receiver refused the IOU. */
  refused_at: string | null;
  iou_at: string | null;
  paid_amount_cents: number | null;
  iou_cents: number | null;
};

/** "they_owe" and "i_owe" are IOUs, the other two payments. */
export type EntryKind = 'they_owe' | 'i_owe' | 'they_paid' | 'i_paid';

export type EntryMethod = 'cash' | 'bank_transfer' | 'other';

/** A person in one owner's ledger. */
export type LedgerFriendRecord = {
  id: string;
  owner_id: string;
  name: string;
  note: string | null;
  avatar_path: string | null;
  linked_user_id: string | null;
  /** While two ledgers are linked: the other account's row about this owner. */
  linked_friend_id: string | null;
  unlinked_user_id: string | null;
  unlinked_at: string | null;
  muted_at: string | null;
  created_at: string;
};

/** One IOU or payment; its kind is the writer's view. */
export type LedgerEntryRecord = {
  id: string;
  owner_id: string;
  friend_id: string;
  kind: EntryKind;
  amount: number;
  note: string | null;
  occurred_on: string;
  photo_path: string | null;
  method: EntryMethod | null;
  settlement_transfer_id: string | null;
  split_id: string | null;
  created_at: string;
};

/** An entry of a shared ledger as it stood when the ledger was unlinked. */
export type UnlinkHistoryEntry = Pick<
  LedgerEntryRecord,
  'owner_id' | 'kind' | 'amount' | 'occurred_on' | 'note'
> & {
  /** The bill that made the entry. */
  split: string | null;
};

/** One line of the viewer's ledger with one friend, as the viewer sees it. */
export type DirectLedgerRow = {
  id: string;
  kind: EntryKind;
  source: string;
  note: string | null;
  method: EntryMethod | null;
  photo_path: string | null;
  occurred_on: string;
  created_at: string;
  /** Positive when the line makes the friend owe the viewer more. */
  signed_cents: number;
  balance_after_cents: number;
  mine: boolean;
  split_id: string | null;
  split_description: string | null;
  split_total: number | null;
  split_ways: number | null;
};

/** A bill split with ledger friends. */
export type FriendSplitRecord = {
  id: string;
  owner_id: string;
  description: string;
  total: number;
  my_share: number;
  extra: number | null;
  spent_on: string;
  split_mode: 'equal' | 'shares' | 'exact' | 'itemised' | null;
  /** Null when the owner paid. */
  paid_by_friend_id: string | null;
  photo_path: string | null;
  created_at: string;
};

export type FriendSplitShareRecord = {
  split_id: string;
  /** The owner's row for the person; null for the owner. */
  friend_id: string | null;
  user_id: string | null;
  /** For viewers other than the owner. */
  display_name: string | null;
  avatar_url: string | null;
  amount: number;
  weight: number | null;
  created_at: string;
};

export type FriendSplitItemRecord = {
  split_id: string;
  position: number;
  name: string;
  price: number;
  quantity: number | string | null;
  unit_price: number | string | null;
  unit: string | null;
  for_owner: boolean;
  friend_ids: string[];
  user_ids: string[] | null;
  /** The owner's first when the owner takes part. */
  user_units: number[] | null;
};

import type { LedgerFriendRecord } from '@/money/records';

/** A friend in the ledger of "me", who has no account. */
export const samLee: LedgerFriendRecord = {
  id: 'row',
  owner_id: 'me',
  name: 'Sam Lee',
  note: null,
  avatar_path: null,
  person: null,
  linked_user_id: null,
  linked_friend_id: null,
  unlinked_user_id: null,
  unlinked_at: null,
  link_was_for: null,
  muted_at: null,
  created_at: '2026-03-01T00:00:00Z',
  former_ids: [],
};

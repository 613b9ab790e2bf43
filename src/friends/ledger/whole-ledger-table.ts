import { dateStr, prettyDate } from '@/money/dates';
import { directLedgerTable } from '@/money/ledger-export';
import type { LedgerFriendRecord } from '@/money/records';
import { unlinkHistoryTable } from '@/money/unlink-history';
import { fetchWholeDirectLedger } from './direct-ledger-data';
import { fetchLatestUnlink } from './ledger-data';

/** A friend's ledger as a table to send on, with what was saved of it when it was last unlinked. */
export async function wholeLedgerTable(
  friend: LedgerFriendRecord,
  name: string,
  viewerId: string,
): Promise<string> {
  const [rows, unlink] = await Promise.all([fetchWholeDirectLedger(friend.id), fetchLatestUnlink(friend)]);
  const parts = [directLedgerTable(rows, name)];
  if (unlink?.history.length) {
    const day = prettyDate(dateStr(new Date(unlink.created_at)));
    parts.push(
      '',
      `Shared history saved when the ledger was unlinked, ${day}`,
      unlinkHistoryTable(unlink.history, viewerId, name),
    );
  }
  return parts.join('\n');
}

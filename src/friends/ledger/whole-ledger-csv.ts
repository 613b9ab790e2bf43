import { dateStr, prettyDate } from '@/money/dates';
import { directLedgerCsv } from '@/money/ledger-export';
import { unlinkHistoryCsv } from '@/money/unlink-history';
import { fetchWholeDirectLedger } from './direct-ledger-data';
import { fetchLatestUnlink } from './ledger-data';

/** A friend's ledger as a table to send on, with what was saved of it when it was last unlinked. */
export async function wholeLedgerCsv(friendId: string, name: string, viewerId: string): Promise<string> {
  const [rows, unlink] = await Promise.all([fetchWholeDirectLedger(friendId), fetchLatestUnlink(friendId)]);
  const parts = [directLedgerCsv(rows, name)];
  if (unlink?.history.length) {
    const day = prettyDate(dateStr(new Date(unlink.created_at)));
    parts.push(
      '',
      `Shared history saved when the ledger was unlinked, ${day}`,
      unlinkHistoryCsv(unlink.history, viewerId, name),
    );
  }
  return parts.join('\n');
}

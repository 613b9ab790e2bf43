import { csvAmount, csvTable, csvText } from './csv';
import { asViewer, describeEntry, signedCents } from './friend-ledger';
import type { UnlinkHistoryEntry } from './records';

/** The shared entries of a ledger that was unlinked, as a table for spreadsheets. */
export function unlinkHistoryCsv(
  history: readonly UnlinkHistoryEntry[],
  viewer: string,
  friendName: string,
): string {
  const rows = history.map((entry) => {
    const mine = entry.owner_id === viewer;
    const kind = asViewer(entry.kind, mine);
    return [
      entry.occurred_on,
      csvText(mine ? 'You' : friendName),
      csvText(describeEntry(kind, friendName)),
      csvAmount(signedCents(kind, entry.amount)),
      csvText(entry.note ?? ''),
      csvText(entry.split ?? ''),
    ];
  });
  return csvTable([['Date', 'Written by', 'What', 'Amount', 'Note', 'Bill'], ...rows]);
}

/*
 * Builds one row per history entry, worded and signed from the viewer's side, and hands them to
 * the spreadsheet writer under fixed headings.
 */
import { asViewer, describeEntry, signedCents } from './friend-ledger';
import type { UnlinkHistoryEntry } from './records';
import { cellAmount, cellText, spreadsheet } from './spreadsheet';

/** The shared entries of a ledger that was unlinked, as a table for spreadsheets. */
export function unlinkHistoryTable(
  history: readonly UnlinkHistoryEntry[],
  viewer: string,
  friendName: string,
): string {
  const rows = history.map((entry) => {
    const mine = entry.owner_id === viewer;
    // The description and the signed amount both use this kind, not the stored one, so the two
    // columns agree.
    const kind = asViewer(entry.kind, mine);
    return [
      entry.occurred_on,
      cellText(mine ? 'You' : friendName),
      cellText(describeEntry(kind, friendName)),
      cellAmount(signedCents(kind, entry.amount)),
      cellText(entry.note ?? ''),
      cellText(entry.split ?? ''),
    ];
  });
  return spreadsheet([['Date', 'Written by', 'What', 'Amount', 'Note', 'Bill'], ...rows]);
}

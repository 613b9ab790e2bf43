import { csvAmount, csvTable, csvText } from './csv';
import { paidBackTitle, rowDetail, rowShape, rowTitle } from './ledger-rows';
import type { DirectLedgerRow } from './records';

/** A whole ledger as a table for spreadsheets; positive amounts make the friend owe more. */
export function directLedgerCsv(
  rows: readonly Omit<DirectLedgerRow, 'photo_path'>[],
  friendName: string,
): string {
  const lines = rows.map((row) => [
    row.occurred_on,
    csvText(rowShape(row) === 'payment' ? paidBackTitle(row, friendName) : rowTitle(row, friendName)),
    csvText(rowDetail(row, friendName)),
    csvAmount(row.signed_cents),
    csvText(row.mine ? 'You' : friendName),
  ]);
  return csvTable([['Date', 'What', 'Detail', 'Amount', 'Written by'], ...lines]);
}

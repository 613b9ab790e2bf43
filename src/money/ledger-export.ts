/*
 * Turns ledger rows into one spreadsheet text: a header line, then one line for each row in the
 * order given.
 */
import { paidBackTitle, rowDetail, rowShape, rowTitle } from './ledger-rows';
import { firstNameOf } from './person-labels';
import type { DirectLedgerRow } from './records';
import { cellAmount, cellText, spreadsheet } from './spreadsheet';

/** A whole ledger as a table for spreadsheets; positive amounts make the friend owe more. */
export function directLedgerTable(
  rows: readonly Omit<DirectLedgerRow, 'photo_path'>[],
  friendName: string,
): string {
  const first = firstNameOf(friendName);
  // A payment is titled by who paid whom, because rowTitle may say just "Settled up" or "Part paid
  // back".
  const lines = rows.map((row) => [
    row.occurred_on,
    cellText(rowShape(row) === 'payment' ? paidBackTitle(row, first) : rowTitle(row, first)),
    cellText(rowDetail(row, first)),
    cellAmount(row.signed_cents),
    cellText(row.mine ? 'You' : friendName),
  ]);
  return spreadsheet([['Date', 'What', 'Detail', 'Amount', 'Written by'], ...lines]);
}

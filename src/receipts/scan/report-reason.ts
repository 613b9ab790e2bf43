/*
 * Compares what a scan read with what was saved in the end, and names the reason to report a
 * difference, if there is one.
 */
import { tidyVendor } from '@/money/merchants';
import { toCents } from '@/money/money';
import type { ScanSnapshot } from '../records';

type NamedPrice = { name: string; price: number };
/** What was saved in the end; amounts are in currency units. */
export type ScanOutcome = { merchant: string; total: number; items: readonly NamedPrice[] };

export type ReportReason = 'mismatch' | 'rescued' | 'corrected';

/** Null: everything was read as it was saved. */
export function scanReportReason(snapshot: ScanSnapshot, outcome: ScanOutcome): ReportReason | null {
  // The order decides: a read with both a warning and a replaced first read counts as a mismatch.
  if (snapshot.warning) return 'mismatch';
  if (snapshot.firstRead) return 'rescued';
  // A total that wasn't read counts as corrected. The shop may be saved as read or in its tidied
  // form.
  const isAsRead =
    snapshot.total !== null &&
    toCents(snapshot.total) === toCents(outcome.total) &&
    [snapshot.merchant.trim(), tidyVendor(snapshot.merchant)].includes(outcome.merchant.trim()) &&
    itemsKey(snapshot.items) === itemsKey(outcome.items);
  return isAsRead ? null : 'corrected';
}

/**
 * Sorted, so the order of items makes no difference, nor do case and outer blanks in names.
 * Repeated items still count, as each keeps its own row.
 */
const itemsKey = (items: readonly NamedPrice[]): string =>
  items
    .map(({ name, price }) => `${name.trim().toLowerCase()}|${toCents(price)}`)
    .sort()
    .join('\n');

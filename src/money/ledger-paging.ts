import type { DirectLedgerRow } from './records';

/** The place in a ledger, newest first, after which the next page begins. */
export type LedgerCursor = { occurredOn: string; createdAt: string; id: string };

export const LEDGER_PAGE_SIZE = 30;

/** Null asks for the first page. */
export function cursorAfter(
  rows: readonly Pick<DirectLedgerRow, 'occurred_on' | 'created_at' | 'id'>[],
): LedgerCursor | null {
  const last = rows.at(-1);
  return last ? { occurredOn: last.occurred_on, createdAt: last.created_at, id: last.id } : null;
}

export function isLastPage(page: readonly unknown[], pageSize = LEDGER_PAGE_SIZE): boolean {
  return page.length < pageSize;
}

/** Drops rows that are held already: one written between two loads pushes others onto the next page. */
export function appendPage<Row extends { id: string }>(rows: readonly Row[], page: readonly Row[]): Row[] {
  const held = new Set(rows.map((row) => row.id));
  return [...rows, ...page.filter((row) => !held.has(row.id))];
}

type Written = Pick<DirectLedgerRow, 'id' | 'created_at'>;

/** In milliseconds since the epoch; null when no row tells when it was written. */
export function newestCreatedAt(rows: readonly Pick<Written, 'created_at'>[]): number | null {
  const times = rows.map((row) => Date.parse(row.created_at)).filter((time) => !Number.isNaN(time));
  return times.length > 0 ? times.reduce((newest, time) => Math.max(newest, time)) : null;
}

/** The rows that arrived since an earlier load, whose newest moment is `since`. */
export function rowsWrittenSince(rows: readonly Written[], since: number | null): Set<string> {
  if (since === null) return new Set();
  return new Set(rows.filter((row) => Date.parse(row.created_at) > since).map((row) => row.id));
}

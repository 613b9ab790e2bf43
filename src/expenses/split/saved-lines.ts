/** The receipt lines of a saved expense: into the editor, and back. */

import type { ExpenseItemRecord } from '@/core/records';
import { toCents } from '@/money/money';
import { itemOwnerIds } from '@/money/receipt-shares';
import {
  assigneesOf,
  isDeleted,
  type LineState,
  type ReceiptLine,
  type SavedLine,
  unitsOf,
} from '@/receipts';

/** A line to save; those that the expense had before keep their id. */
type LineToSave = SavedLine & { id?: string };

/** Each line's `uid` is its place among the saved rows; lines that come later get higher ones. */
export const linesFromSaved = (rows: readonly ExpenseItemRecord[], payerId: string): ReceiptLine[] =>
  rows.map((row, uid) => ({
    uid,
    name: row.name,
    price: Number(row.price),
    basePrice: Number(row.price),
    quantity: row.quantity,
    unitPrice: row.unit_price == null ? null : Number(row.unit_price),
    unit: row.unit ?? null,
    voided: false,
    adjustments: [],
    state: savedState(row, payerId),
    // Typed anew without its minus, a discount stays one.
    ...(Number(row.price) < 0 && { kind: 'bill_discount' as const }),
    ...(row.source === 'manual' && { added: true }),
    ...(row.source === 'edited' && { edited: true }),
  }));

function savedState(row: ExpenseItemRecord, payerId: string): LineState {
  if (!row.is_personal) return 'shared';
  const owners = itemOwnerIds(row);
  if (owners.length === 0) return { assigned: [payerId] };
  const units = row.owner_units?.length === owners.length ? { units: [...row.owner_units] } : null;
  return { assigned: owners, ...units };
}

export function withSavedIds(
  items: readonly SavedLine[],
  lines: readonly ReceiptLine[],
  rows: readonly ExpenseItemRecord[],
): LineToSave[] {
  const kept = lines.filter(({ state }) => !isDeleted(state));
  return items.map((item, index) => {
    const id = rows[kept[index]?.uid ?? -1]?.id;
    return id ? { ...item, id } : item;
  });
}

/** Changes with whatever in the lines matters to the split. */
export const linesKey = (lines: readonly ReceiptLine[]): string =>
  JSON.stringify(
    lines.map(({ name, price, state, quantity }) => {
      const owners = assigneesOf(state);
      const units = unitsOf(state);
      return [
        name,
        toCents(price),
        typeof state === 'string' ? state : [...owners].sort(),
        quantity ?? null,
        units && owners.map((owner, index) => `${owner}:${units[index]}`).sort(),
      ];
    }),
  );

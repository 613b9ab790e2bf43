/** The words for one line of a ledger between the viewer and a friend, who is called as given. */
import { shortDate } from './dates';
import { formatCents, formatMoney } from './money';
import { MONTHS } from './month-names';
import type { DirectLedgerRow, EntryMethod } from './records';

type Row = Omit<DirectLedgerRow, 'photo_path'>;

export const ENTRY_METHODS = [
  { key: 'cash', label: 'Cash', icon: 'cash-outline' },
  { key: 'bank_transfer', label: 'Bank transfer', icon: 'business-outline' },
  { key: 'other', label: 'Other', icon: 'ellipsis-horizontal-circle-outline' },
] as const satisfies readonly { key: EntryMethod; label: string; icon: string }[];

type RowShape = 'carry' | 'split' | 'payment' | 'iou';

const CARRIED = 'Carried-over balance';

export function rowShape(row: Pick<Row, 'source' | 'split_id' | 'kind' | 'note'>): RowShape {
  // What came from a group to two who share no ledger is carried over too, and says from where.
  if (row.source === 'carry' && (row.note ?? CARRIED) === CARRIED) return 'carry';
  if (row.split_id) return 'split';
  return row.kind === 'they_paid' || row.kind === 'i_paid' ? 'payment' : 'iou';
}

/** "March 2024" */
export function monthYear(day: string): string {
  const [year = '', month = ''] = day.split('-');
  return `${MONTHS[Number(month) - 1] ?? month} ${year}`;
}

type MonthOfRows<R> = { key: string; label: string; rows: R[] };

/** Runs of rows of the same month, in the order of the rows. */
export function bucketRows<R extends Pick<Row, 'occurred_on'>>(rows: readonly R[]): MonthOfRows<R>[] {
  const months: MonthOfRows<R>[] = [];
  for (const row of rows) {
    const key = row.occurred_on.slice(0, 7);
    const current = months.at(-1);
    if (current?.key === key) current.rows.push(row);
    else months.push({ key, label: monthYear(row.occurred_on), rows: [row] });
  }
  return months;
}

/** What the payment did to the debt; null for an overpayment, and for any row that is no payment. */
export function paymentOutcome(row: Row): 'settled' | 'part' | null {
  const payment = paymentOf(row);
  if (!payment || payment.paid > payment.owed) return null;
  return payment.paid === payment.owed ? 'settled' : 'part';
}

export function rowTitle(row: Row, friend: string): string {
  switch (rowShape(row)) {
    case 'carry':
      return CARRIED;
    case 'split':
      return row.split_description?.trim() || 'Split';
    case 'iou':
      return row.note?.trim() || 'IOU';
    case 'payment': {
      const outcome = paymentOutcome(row);
      if (outcome) return outcome === 'settled' ? 'Settled up' : 'Part paid back';
      return paidBackTitle(row, friend);
    }
  }
}

/** Who paid whom back, whatever it did to the debt. */
export function paidBackTitle(row: Pick<Row, 'kind'>, friend: string): string {
  return row.kind === 'i_paid' ? `You paid ${friend} back` : `${friend} paid you back`;
}

export function rowCaption(row: Row, friend: string): string {
  return `${rowDetail(row, friend)} · ${shortDate(row.occurred_on)}`;
}

/** The caption without its date. */
export function rowDetail(row: Row, friend: string): string {
  switch (rowShape(row)) {
    case 'carry':
      return 'When the ledger was unlinked';
    case 'split': {
      const ways = row.split_ways !== null && row.split_ways > 1 ? ` · split ${row.split_ways} ways` : '';
      return splitPaidText(row, friend) + ways;
    }
    case 'iou':
      return lentText(row, friend);
    case 'payment':
      return paymentMethodText(row);
  }
}

/** "You paid $30.00", the amount being that of the whole bill. */
export function splitPaidText(row: Pick<Row, 'signed_cents' | 'split_total'>, friend: string): string {
  const payer = row.signed_cents > 0 ? 'You' : friend;
  return row.split_total === null ? `${payer} paid` : `${payer} paid ${formatMoney(row.split_total)}`;
}

export function lentText(row: Pick<Row, 'kind'>, friend: string): string {
  return row.kind === 'they_owe' ? `You lent ${friend}` : `${friend} lent you`;
}

/** How a payment was made, as far as anybody said. */
export function paymentMethodText(row: Pick<Row, 'method' | 'note'>): string {
  return ENTRY_METHODS.find((method) => method.key === row.method)?.label || row.note?.trim() || 'Payment';
}

/** What a payment did, in words; `after` tells who owes whom after an overpayment. */
export function clearedLine(row: Row, friend: string): { cleared: string; after: string | null } | null {
  const payment = paymentOf(row);
  if (!payment) return null;
  const { paid, owed } = payment;
  const debt = row.kind === 'i_paid' ? `you owed ${friend}` : `${friend} owed you`;
  if (paid < owed) return { cleared: `Cleared ${formatCents(paid)} of what ${debt}`, after: null };
  const cleared = `Cleared the ${formatCents(owed)} ${debt}`;
  if (paid === owed) return { cleared, after: null };
  const left = formatCents(Math.abs(row.balance_after_cents));
  const after =
    row.balance_after_cents > 0
      ? `${friend} owes you ${left} after it`
      : `You owe ${friend} ${left} after it`;
  return { cleared, after };
}

/** What was paid, and what whoever paid owed before; null unless both are more than nothing. */
function paymentOf(row: Row): { paid: number; owed: number } | null {
  if (rowShape(row) !== 'payment') return null;
  const before = row.balance_after_cents - row.signed_cents;
  const owed = row.kind === 'i_paid' ? -before : before;
  const paid = Math.abs(row.signed_cents);
  return owed > 0 && paid > 0 ? { paid, owed } : null;
}

import type { SettlementRecord } from '@/core/records';
import { formatCents } from '@/money/money';
import { rangeLabel } from '@/money/settle-labels';
import { isDone } from '@/money/settle-periods';
import { unpaidCents } from '@/money/transfers';

type LockIn = {
  /** The settle-up before, in which somebody still has to pay. */
  open: SettlementRecord | null;
  /** Requests to change an expense that nobody has answered. */
  requests: number;
  currency: string;
  today: string;
};

/** What whoever locks a period in leaves behind, a line each; the empty text for nothing. */
export function lockInNotes({ open, requests, currency, today }: LockIn): string {
  const notes: string[] = [];
  if (open) {
    const unpaid = (open.settlement_transfers ?? []).filter((transfer) => !isDone(transfer));
    const money = formatCents(unpaidCents(unpaid), currency);
    notes.push(
      `${money} still unpaid from ${rangeLabel(open.start_date, open.end_date ?? today)} stays to be paid.`,
    );
  }
  if (requests === 1) notes.push('1 requested change still waits for an answer, and lapses.');
  if (requests > 1) notes.push(`${requests} requested changes still wait for an answer, and lapse.`);
  return notes.map((note) => `${note}\n`).join('');
}

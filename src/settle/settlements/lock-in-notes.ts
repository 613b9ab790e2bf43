import type { SettlementRecord } from '@/core/records';
import { formatCents } from '@/money/money';
import { rangeLabel } from '@/money/settle-labels';
import { isDone } from '@/money/settle-periods';
import { unpaidCents } from '@/money/transfers';

type LockIn = {
  /** Those before. */
  settlements: readonly SettlementRecord[];
  /** Requests to change an expense that nobody has answered. */
  requests: number;
  currency: string;
  today: string;
};

/** What whoever locks a period in leaves behind, a line each; the empty text for nothing. */
export function lockInNotes({ settlements, requests, currency, today }: LockIn): string {
  const notes: string[] = [];
  for (const { start_date, end_date, settlement_transfers: transfers } of settlements) {
    const unpaid = (transfers ?? []).filter((transfer) => !isDone(transfer));
    if (unpaid.length === 0) continue;
    const money = formatCents(unpaidCents(unpaid), currency);
    notes.push(`${money} still unpaid from ${rangeLabel(start_date, end_date ?? today)} stays to be paid.`);
  }
  if (requests === 1) notes.push('1 requested change still waits for an answer, and lapses.');
  if (requests > 1) notes.push(`${requests} requested changes still wait for an answer, and lapse.`);
  return notes.map((note) => `${note}\n`).join('');
}

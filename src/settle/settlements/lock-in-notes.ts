import type { SettlementRecord } from '@/core/records';
import { formatCents } from '@/money/money';
import { rangeLabel } from '@/money/settle-labels';
import { isDone } from '@/money/settle-periods';
import { sumOfTransfers } from '@/money/transfers';

type LockIn = {
  /** Those before. */
  settlements: readonly SettlementRecord[];
  /** Requests to change an expense that nobody has answered. */
  requests: number;
  currency: string;
  today: string;
};

/** Where somebody never pays, more and more settle-ups stay unpaid. */
export const MOST_NAMED = 3;

/** What whoever locks a period in leaves behind, a line each; the empty text for nothing. */
export function lockInNotes({ settlements, requests, currency, today }: LockIn): string {
  const unpaid = settlements.flatMap(({ start_date, end_date, settlement_transfers: transfers }) => {
    const cents = sumOfTransfers((transfers ?? []).filter((transfer) => !isDone(transfer)));
    return cents > 0 ? { cents, from: rangeLabel(start_date, end_date ?? today) } : [];
  });
  const all = {
    cents: unpaid.reduce((sum, { cents }) => sum + cents, 0),
    from: `${unpaid.length} settle-ups`,
  };
  const notes = (unpaid.length > MOST_NAMED ? [all] : unpaid).map(
    ({ cents, from }) => `${formatCents(cents, currency)} still unpaid from ${from} stays to be paid.`,
  );
  if (requests === 1) notes.push('1 requested change still waits for an answer, and lapses.');
  if (requests > 1) notes.push(`${requests} requested changes still wait for an answer, and lapse.`);
  return notes.map((note) => `${note}\n`).join('');
}

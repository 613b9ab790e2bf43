import type { OutstandingTransfer } from '@/core/expenses/settled-expenses';
import type { SettlementRecord, SettlementTransferRecord } from '@/core/records';
import { toCents } from '@/money/money';
import { rangeLabel } from '@/money/settle-labels';
import { plural, textOrder } from '@/money/text';
import { myTickets, type TransferTicket } from '@/money/transfer-tickets';
import { MOST_NAMED } from '../settlements/lock-in-notes';

/** How a payment stands, for whoever has part in it; others only learn whether it is done. */
export type PaymentWord = 'Waiting' | 'Paid' | 'Got it' | 'IOU' | 'Done';

export type UnpaidRow = {
  /** The transfer's. */
  id: string;
  from: string;
  to: string;
  cents: number;
  word: PaymentWord;
  /** What the viewer can do about it. */
  action: { kind: 'paid' | 'got-it'; ticket: TransferTicket; nudge: boolean } | null;
};

type UnpaidModel = {
  /** The days of the period. */
  range: string;
  /** How many payments wait, and what they come to. */
  left: number;
  leftCents: number;
  rows: UnpaidRow[];
};

type Rules = {
  /** Whether the viewer may mark a payment between two others. */
  canTidy: (transfer: SettlementTransferRecord) => boolean;
  /** Whether this payer can be reminded. */
  canNudge: (userId: string) => boolean;
};

const WORDS: Record<TransferTicket['state'], PaymentWord> = {
  pending: 'Waiting',
  paid: 'Paid',
  received: 'Got it',
  iou: 'IOU',
};

/** Null unless a payment waits. */
export function unpaidCard(
  settlement: SettlementRecord | null,
  viewer: string,
  { canTidy, canNudge }: Rules,
): UnpaidModel | null {
  if (settlement?.status !== 'open') return null;
  const transfers = settlement.settlement_transfers ?? [];
  const tickets = new Map(
    myTickets(transfers, viewer, canTidy).map((ticket) => [ticket.transfer.id, ticket]),
  );

  const rows = transfers.map((transfer): UnpaidRow => {
    const { id, from_user: from, to_user: to, status } = transfer;
    const payment = { id, from, to, cents: toCents(transfer.amount) };
    const ticket = tickets.get(id);
    if (!ticket) return { ...payment, word: status === 'pending' ? 'Waiting' : 'Done', action: null };
    const { role, state } = ticket;
    const row = { ...payment, word: WORDS[state] };
    if (state !== 'pending') return { ...row, action: null };
    const kind = role === 'pay' ? 'paid' : 'got-it';
    return { ...row, action: { kind, ticket, nudge: role === 'get' && canNudge(from) } };
  });

  const waiting = rows.filter(({ word }) => word === 'Waiting');
  if (waiting.length === 0) return null;
  const end = settlement.end_date ?? settlement.month;
  return {
    range: end ? rangeLabel(settlement.start_date, end) : 'Last settle-up',
    left: waiting.length,
    leftCents: waiting.reduce((total, { cents }) => total + cents, 0),
    rows: rows.sort((a, b) => b.cents - a.cents || textOrder(a.id, b.id)),
  };
}

/**
 * The viewer's payments of settle-ups that are not on the card, a line for each of those; one line for many, which leads
 * to the first.
 */
export function alsoUnpaid(
  outstanding: readonly OutstandingTransfer[],
  shown: string,
): { settlementId: string; line: string }[] {
  const others = outstanding.filter(({ settlement_id }) => settlement_id !== shown);
  const ids = [...new Set(others.map(({ settlement_id }) => settlement_id))];
  if (ids.length > MOST_NAMED) {
    const line = `${paymentsLeftText(others.length)} from ${ids.length} other settle-ups`;
    return [{ settlementId: ids[0]!, line }];
  }
  return ids.map((settlementId) => {
    const payments = others.filter(({ settlement_id }) => settlement_id === settlementId);
    const { start_date, end_date } = payments[0]!.settlements;
    const range = end_date ? rangeLabel(start_date, end_date) : 'an older settle-up';
    return { settlementId, line: `${paymentsLeftText(payments.length)} from ${range}` };
  });
}

/** "3 payments left" */
export const paymentsLeftText = (left: number) => `${plural(left, 'payment')} left`;

import type { SettlementRecord, SettlementTransferRecord } from '@/core/records';
import { formatCents, toCents } from '@/money/money';
import { rangeLabel } from '@/money/settle-labels';
import { isDone } from '@/money/settle-periods';
import { plural, textOrder } from '@/money/text';
import { myTickets, type TransferTicket } from '@/money/transfer-tickets';
import { openPaymentsOf, outstandingCents } from '@/money/transfers';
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

/** What one group has on Home. */
export type GroupUnpaid = {
  groupId: string;
  /** The settle-up on the card, and the others in which the viewer still has to pay or to get something. */
  shown: SettlementRecord;
  others: SettlementRecord[];
};

type UnpaidModel = {
  /** The days of the period. */
  range: string;
  paidUp: boolean;
  /** How many payments wait, and what they come to: "3 payments left", "$45.00"; of all payments once none waits. */
  count: string;
  cents: number;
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

/**
 * A card for each group, the house's first. One in which the viewer has just marked a payment stays on its card, also
 * when no payment is left.
 */
export function unpaidGroups(
  settlements: readonly SettlementRecord[],
  marked: readonly string[],
  houseId: string | undefined,
): GroupUnpaid[] {
  const groupIds = [...new Set(settlements.map(({ house_id }) => house_id))].sort(
    (a, b) => Number(b === houseId) - Number(a === houseId) || textOrder(a, b),
  );
  return groupIds.flatMap((groupId) => {
    const all = settlements.filter(({ house_id }) => house_id === groupId);
    const waiting = all.filter(({ settlement_transfers: transfers = [] }) => !transfers.every(isDone));
    const shown =
      all.find(({ id }) => marked.includes(id)) ??
      waiting.find(({ status }) => status === 'open') ??
      waiting.at(-1);
    return shown ? { groupId, shown, others: waiting.filter((settlement) => settlement !== shown) } : [];
  });
}

export function unpaidCard(
  settlement: SettlementRecord,
  viewer: string,
  { canTidy, canNudge }: Rules,
): UnpaidModel {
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
  const paidUp = waiting.length === 0;
  const end = settlement.end_date ?? settlement.month;
  return {
    range: end ? rangeLabel(settlement.start_date, end) : 'Last settle-up',
    paidUp,
    count: paidUp ? plural(rows.length, 'payment') : `${plural(waiting.length, 'payment')} left`,
    cents: (paidUp ? rows : waiting).reduce((total, { cents }) => total + cents, 0),
    rows: rows.sort((a, b) => b.cents - a.cents || textOrder(a.id, b.id)),
  };
}

/**
 * The viewer’s payments of settle-ups that are not on the card, a line for each of those; one line for many, which leads
 * to the first.
 */
export function alsoUnpaid(
  others: readonly SettlementRecord[],
  viewer: string,
  currency: string,
): { settlementId: string; line: string }[] {
  const mine = others.flatMap((settlement) => {
    const { id, start_date, end_date } = settlement;
    const left = openPaymentsOf(viewer, [settlement]);
    const range = end_date ? rangeLabel(start_date, end_date) : 'an older settle-up';
    return left.length ? { settlementId: id, left, range } : [];
  });
  const line = (left: SettlementTransferRecord[], range: string) => {
    const sums = [
      [outstandingCents(left, 'from_user', viewer), 'to pay'],
      [outstandingCents(left, 'to_user', viewer), 'to come'],
    ] as const;
    const money = sums.flatMap(([cents, way]) => (cents ? `${formatCents(cents, currency)} ${way}` : []));
    return [`${plural(left.length, 'payment')} of yours left from ${range}`, ...money].join(' · ');
  };
  if (mine.length > MOST_NAMED) {
    const left = mine.flatMap((one) => one.left);
    return [{ settlementId: mine[0]!.settlementId, line: line(left, `${mine.length} other settle-ups`) }];
  }
  return mine.map(({ settlementId, left, range }) => ({ settlementId, line: line(left, range) }));
}

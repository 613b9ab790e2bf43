import { toCents } from './money';
import type { SettlementRecord, SettlementTransferRecord, TransferStatus } from './records';
import { textOrder } from './text';

/** "tidy" is a payment between two other people that the viewer may mark. */
export type TicketRole = 'pay' | 'get' | 'tidy';

/** One payment of a settle-up as the viewer sees it. */
export type TransferTicket = {
  transfer: SettlementTransferRecord;
  role: TicketRole;
  state: TransferStatus;
  /** The person on the other side. */
  other: string;
  cents: number;
  /** The receiver said that it has not arrived. */
  flagged: boolean;
  /** The receiver refused an IOU. */
  refused: boolean;
};

export function toTicket(transfer: SettlementTransferRecord, role: TicketRole): TransferTicket {
  const pending = transfer.status === 'pending';
  return {
    transfer,
    role,
    state: transfer.status,
    other: role === 'pay' ? transfer.to_user : transfer.from_user,
    cents: toCents(transfer.amount),
    flagged: pending && !!transfer.flagged_at,
    refused: pending && !!transfer.refused_at,
  };
}

/** The payments that concern the viewer, largest first; those between others come last. */
export function myTickets(
  transfers: readonly SettlementTransferRecord[],
  viewer: string,
  mayTidy: (transfer: SettlementTransferRecord) => boolean,
): TransferTicket[] {
  const roleOf = (transfer: SettlementTransferRecord): TicketRole | null => {
    if (transfer.from_user === viewer) return 'pay';
    if (transfer.to_user === viewer) return 'get';
    return transfer.status !== 'iou' && mayTidy(transfer) ? 'tidy' : null;
  };
  return transfers
    .flatMap((transfer) => {
      const role = roleOf(transfer);
      return role ? [toTicket(transfer, role)] : [];
    })
    .sort(
      (a, b) =>
        Number(a.role === 'tidy') - Number(b.role === 'tidy') ||
        b.cents - a.cents ||
        textOrder(a.transfer.id, b.transfer.id),
    );
}

export type PayTotal = { kind: 'nothing-due' } | { kind: 'total'; cents: number };
export type GetTotal = { kind: 'all-in' } | { kind: 'total'; cents: number };

/** What the viewer pays in this settle-up; nothing is due once all is paid or turned into IOUs. */
export function payTotal(tickets: readonly TransferTicket[]): PayTotal {
  const pays = tickets.filter((ticket) => ticket.role === 'pay');
  const nothingDue =
    pays.some((ticket) => ticket.state === 'iou') && pays.every((ticket) => ticket.state !== 'pending');
  return nothingDue ? { kind: 'nothing-due' } : { kind: 'total', cents: sumOf(pays) };
}

/** What the viewer gets in this settle-up. */
export function getTotal(tickets: readonly TransferTicket[]): GetTotal {
  const gets = tickets.filter((ticket) => ticket.role === 'get');
  const allIn = gets.length > 0 && gets.every((ticket) => ticket.state === 'received');
  return allIn ? { kind: 'all-in' } : { kind: 'total', cents: sumOf(gets) };
}

export function payerSaidPaid({ transfer }: TransferTicket): boolean {
  return transfer.paid_by === transfer.from_user;
}

/**
 * The settlement as it will look once the writes under way have gone through. Marks go by transfer id: "paid",
 * "received", "unpaid", or any other text for a payment that has not arrived.
 */
export function withStatusMarks<Settlement extends Pick<SettlementRecord, 'settlement_transfers'>>(
  settlement: Settlement,
  marks: Readonly<Record<string, string | undefined>>,
  at = new Date().toISOString(),
): Settlement {
  const transfers = settlement.settlement_transfers;
  if (!transfers?.some((transfer) => marks[transfer.id])) return settlement;
  return {
    ...settlement,
    settlement_transfers: transfers.map((transfer) => {
      const mark = marks[transfer.id];
      return mark ? { ...transfer, ...markedFields(transfer, mark, at) } : transfer;
    }),
  };
}

function markedFields(
  transfer: SettlementTransferRecord,
  mark: string,
  at: string,
): Partial<SettlementTransferRecord> {
  switch (mark) {
    case 'paid':
      return {
        status: 'paid',
        paid_at: at,
        paid_by: null,
        flagged_at: null,
        flagged_by: null,
        refused_at: null,
      };
    case 'received':
      return {
        status: 'received',
        paid_at: transfer.paid_at ?? at,
        received_at: at,
        flagged_at: null,
        refused_at: null,
      };
    case 'unpaid':
      return { status: 'pending', paid_at: null, paid_by: null };
    default:
      return { status: 'pending', paid_at: null, paid_by: null, flagged_at: at };
  }
}

function sumOf(tickets: readonly TransferTicket[]): number {
  return tickets.reduce((total, ticket) => total + ticket.cents, 0);
}

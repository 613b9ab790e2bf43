import { toCents } from './money';
import type { SettlementRecord, SettlementTransferRecord } from './records';
import { isDone } from './settle-periods';
import { textOrder } from './text';

type PlannedTransfer = { from: string; to: string; amountCents: number };

/**
 * Few payments that bring every balance to zero: the largest debtor pays the largest creditor until one of them is
 * done. Balances are pairs of person and cents, positive for those who are owed money; people of equal amounts keep
 * their order.
 */
export function minTransfers(balances: Iterable<readonly [string, number]>): PlannedTransfer[] {
  const people = [...balances];
  const debtors = largestFirst(people.map(([id, cents]) => ({ id, left: -cents })));
  const creditors = largestFirst(people.map(([id, cents]) => ({ id, left: cents })));
  const transfers: PlannedTransfer[] = [];
  let debtor = debtors.shift();
  let creditor = creditors.shift();
  while (debtor && creditor) {
    const amountCents = Math.min(debtor.left, creditor.left);
    if (amountCents > 0) transfers.push({ from: debtor.id, to: creditor.id, amountCents });
    debtor.left -= amountCents;
    creditor.left -= amountCents;
    if (debtor.left <= 0) debtor = debtors.shift();
    if (creditor.left <= 0) creditor = creditors.shift();
  }
  return transfers;
}

/** Payments still to make first, largest first; then the others in the order in which they were paid. */
export function orderedTransfers<
  Transfer extends Pick<SettlementTransferRecord, 'id' | 'status' | 'amount' | 'paid_at'>,
>(transfers: readonly Transfer[]): Transfer[] {
  return [...transfers].sort((a, b) => {
    const aWaits = a.status === 'pending';
    const bWaits = b.status === 'pending';
    if (aWaits !== bWaits) return aWaits ? -1 : 1;
    const difference = aWaits ? b.amount - a.amount : textOrder(a.paid_at ?? '', b.paid_at ?? '');
    return difference || textOrder(a.id, b.id);
  });
}

type Open = { id: string; left: number };

/** Leaves out who has less than a cent to pay or to get. */
function largestFirst(people: Open[]): Open[] {
  return people.filter((person) => person.left >= 1).sort((a, b) => b.left - a.left);
}

/** The payments of these settle-ups that somebody still has to make or to get. */
export const openPaymentsOf = (
  userId: string,
  settlements: readonly Pick<SettlementRecord, 'settlement_transfers'>[],
): SettlementTransferRecord[] =>
  settlements
    .flatMap(({ settlement_transfers: transfers }) => transfers ?? [])
    .filter(
      (transfer) => !isDone(transfer) && (transfer.from_user === userId || transfer.to_user === userId),
    );

type Asked = Pick<SettlementTransferRecord, 'from_user' | 'to_user' | 'amount'>;

/** What somebody still has to pay of these ("from_user"), or to get ("to_user"). */
export const outstandingCents = (
  transfers: readonly Asked[],
  side: 'from_user' | 'to_user',
  userId: string,
): number => sumOfTransfers(transfers.filter((transfer) => transfer[side] === userId));

export const sumOfTransfers = (transfers: readonly Pick<Asked, 'amount'>[]): number =>
  transfers.reduce((sum, { amount }) => sum + toCents(amount), 0);

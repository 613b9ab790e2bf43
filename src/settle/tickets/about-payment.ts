import { formatCents } from '@/money/money';
import type { TransferTicket } from '@/money/transfer-tickets';
import type { SettlePeople } from '../people';

/** Tells one payment from the next in spoken labels: "$20.00 from Ben". */
export function aboutPayment(
  ticket: TransferTicket,
  { name, currency }: Pick<SettlePeople, 'name' | 'currency'>,
): string {
  const amount = formatCents(ticket.cents, currency);
  const { role, other, transfer } = ticket;
  if (role === 'pay') return `${amount} to ${name(other)}`;
  return `${amount} from ${name(other)}${role === 'tidy' ? ` to ${name(transfer.to_user)}` : ''}`;
}

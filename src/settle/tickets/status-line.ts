import type { TransferTicket } from '@/money/transfer-tickets';
import type { SettlePeople } from '../people';

/** Ledgers are in Australian dollars: in other money a payment is put off only when it will not come. */
export const isWrittenOff = (currency: string) => currency !== 'AUD';
export const putOffWord = (currency: string) => (isWrittenOff(currency) ? 'Not paid' : 'IOU');

/** What the receiver objected to. */
export function objection(
  { role, transfer, flagged, refused }: TransferTicket,
  { name }: Pick<SettlePeople, 'name'>,
): string | null {
  const receiver = role === 'get' ? 'You' : name(transfer.to_user);
  if (flagged) return role === 'get' ? 'You said not paid' : `${receiver} says not paid`;
  return refused ? `${receiver} said no to an IOU` : null;
}

import type { TransferTicket } from '@/money/transfer-tickets';
import type { SettlePeople } from '../people';

/** Ledgers are in Australian dollars: in other money a payment is put off only when it will not come. */
export const isWrittenOff = (currency: string) => currency !== 'AUD';
export const putOffWord = (currency: string) => (isWrittenOff(currency) ? 'Not paid' : 'IOU');

/** What the receiver objected to, or whoever speaks for them. */
export function objection(
  { transfer, flagged, refused }: TransferTicket,
  { me, label }: Pick<SettlePeople, 'me' | 'label'>,
): string | null {
  const by = (flagged && transfer.flagged_by) || transfer.to_user;
  if (flagged) return `${label(by)} ${by === me ? 'said' : 'says'} not paid`;
  return refused ? `${label(by)} said no to an IOU` : null;
}

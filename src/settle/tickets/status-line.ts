import { formatCents } from '@/money/money';
import type { TransferTicket } from '@/money/transfer-tickets';
import type { SettlePeople } from '../people';

/** Ledgers are in Australian dollars: in other money a payment is put off only when it will not come. */
export const isWrittenOff = (currency: string) => currency !== 'AUD';
export const putOffWord = (currency: string) => (isWrittenOff(currency) ? 'Not paid' : 'IOU');

/** What has become of a payment, beyond its state. */
export function statusLine(
  { role, state, other, flagged, refused, partCents }: TransferTicket,
  { name, currency }: Pick<SettlePeople, 'name' | 'currency'>,
): { text: string; alarm: boolean } | null {
  const receiver = role === 'pay' ? name(other) : 'You';
  if (flagged)
    return { text: role === 'pay' ? `${receiver} says not paid` : 'You said not paid', alarm: true };
  if (refused) return { text: `${receiver} said no to an IOU`, alarm: true };
  const part = `${formatCents(partCents, currency)} paid`;
  if (partCents > 0 && state === 'pending') return { text: `left · ${part}`, alarm: false };
  if (partCents > 0 && state === 'iou') return { text: `${putOffWord(currency)} · ${part}`, alarm: false };
  return null;
}

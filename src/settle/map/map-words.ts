import { namesLine } from '@/money/split-words';
import { textOrder } from '@/money/text';
import { type MapTransfer, mapOrder } from './map-order';

/** A name that has its place beside a face; an emoji counts as one letter. */
export function fitName(name: string, most = 7): string {
  const letters = [...name];
  return letters.length > most ? `${letters.slice(0, most).join('')}…` : name;
}

/** The same on two lines where one has no room: what tells two of one first name apart stands at the end. */
export function nameOnMap(name: string): string[] {
  if (fitName(name) === name) return [name];
  const [first = '', ...rest] = name.startsWith('@') ? [name.slice(0, 7), name.slice(7)] : name.split(' ');
  return (rest.length ? [first, rest.join(' ')] : [first]).map((part) => fitName(part));
}

/** "Ana pays Ben $12.50 and Cy $3.00. Di pays Ben $8.00." */
export function mapSentence(
  transfers: readonly MapTransfer[],
  nameOf: (userId: string) => string,
  money: (cents: number) => string,
): string {
  const { payers, receivers } = mapOrder(transfers);
  return payers
    .map((payer) => {
      const items = transfers
        .filter(({ from }) => from === payer)
        .sort((a, b) => receivers.indexOf(a.to) - receivers.indexOf(b.to))
        .map(({ to, cents }) => `${nameOf(to)} ${money(cents)}`);
      return `${nameOf(payer)} pays ${namesLine(items)}.`;
    })
    .join(' ');
}

export type ReceiverGroup = { to: string; cents: number; from: { id: string; cents: number }[] };

/** What each receiver gets, and from whom; the largest amounts first. */
export const receiverGroups = (transfers: readonly MapTransfer[]): ReceiverGroup[] =>
  mapOrder(transfers).receivers.map((to) => {
    const own = transfers.filter((transfer) => transfer.to === to);
    return {
      to,
      cents: own.reduce((sum, { cents }) => sum + cents, 0),
      from: own
        .map(({ from, cents }) => ({ id: from, cents }))
        .sort((a, b) => b.cents - a.cents || textOrder(a.id, b.id)),
    };
  });

import type { SettlementTransferRecord } from '@/core/records';
import type { SettlePeople } from '../people';

type Facts = {
  transfer: Pick<SettlementTransferRecord, 'from_user' | 'to_user'>;
  /** The amount as text. */
  money: string;
  /** How many other payments nobody has marked yet. */
  othersOpen: number;
  who: Pick<SettlePeople, 'me' | 'name' | 'member' | 'placeholder'>;
  isAdmin: boolean;
  isTrip: boolean;
};

/** What it means to record that a payment has arrived, line by line. */
export function recordingNotes({ transfer, money, othersOpen, who, isAdmin, isTrip }: Facts): string[] {
  const { from_user: payer, to_user: receiver } = transfer;
  const name = who.name(receiver);
  const account = receiver === who.me ? 'your' : `${name}’s`;
  const told = payer === who.me ? '' : `, and ${who.name(payer)} is told`;
  return [
    `Only record it once ${money} is in ${account} account.`,
    ...forThem(),
    `It shows as received for everyone${told}.`,
    othersLine(othersOpen, isTrip),
  ];

  /** Why somebody else than the receiver may record it. */
  function forThem(): string[] {
    if (receiver === who.me) return [];
    if (!who.member(receiver)) {
      const group = isTrip ? 'trip' : 'house';
      return [`${name} has left the ${group}, so anyone still here can record it for them.`];
    }
    return isAdmin && who.placeholder(receiver) ? [`${name} isn’t on Hovi, so you record it for them.`] : [];
  }
}

function othersLine(count: number, isTrip: boolean): string {
  if (count === 0) {
    return `It’s the last one, so the ${isTrip ? 'trip is settled' : 'period can close'}.`;
  }
  return count === 1 ? '1 other transfer is still open.' : `${count} other transfers are still open.`;
}

import { dateStr } from '@/money/dates';
import { isMe, type NameOf } from '@/money/person-labels';

type Owes = 'mine' | 'payers' | 'i-owe' | 'owes-me' | 'owes-payer';

/** How a sharer stands to the payer, as the viewer sees it. */
export function owesOf(person: string, payer: string, viewer: string | null): Owes {
  if (person === payer) return isMe(person, viewer) ? 'mine' : 'payers';
  if (isMe(person, viewer)) return 'i-owe';
  return isMe(payer, viewer) ? 'owes-me' : 'owes-payer';
}

export function owesTitle(person: string, payer: string, viewer: string | null, nameOf: NameOf): string {
  switch (owesOf(person, payer, viewer)) {
    case 'mine':
      return 'Your share';
    case 'payers':
      return `${nameOf(person)}’s share`;
    case 'i-owe':
      return `You owe ${nameOf(payer)}`;
    case 'owes-me':
      return `${nameOf(person)} owes you`;
    case 'owes-payer':
      return `${nameOf(person)} owes ${nameOf(payer)}`;
  }
}

export type Part = { id: string; cents: number };

/** Who pays more than their exact share rounded down, and by how much; null when that explains nothing. */
export function roundingCover(
  total: number,
  parts: readonly Part[],
  weights?: Readonly<Record<string, number | undefined>>,
): Part[] | null {
  const weightOf = ({ id }: Part) => (weights ? (weights[id] ?? 0) : 1);
  const sum = parts.reduce((all, part) => all + weightOf(part), 0);
  const adjusted = parts.map((part) => ({
    id: part.id,
    cents: part.cents - Math.floor((total * weightOf(part)) / sum),
  }));
  const explains =
    parts.length > 1 &&
    total > 0 &&
    parts.every((part) => weightOf(part) > 0) &&
    parts.reduce((all, { cents }) => all + cents, 0) === total &&
    adjusted.every(({ cents }) => cents >= 0);
  const cover = adjusted.filter(({ cents }) => cents > 0);
  return explains && cover.length ? cover : null;
}

export const centsWord = (cents: number) => `${cents}¢`;

/** The time of day of a purchase, when it is known: "13:05". Midnight stands for a day without a time. */
export function purchaseTime(day: string, purchasedAt: string | null | undefined): string | null {
  const at = new Date(purchasedAt ?? Number.NaN);
  if (Number.isNaN(at.getTime()) || dateStr(at) !== day) return null;
  const time = [at.getHours(), at.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
  return time === '00:00' ? null : time;
}

/** "1:05 pm" */
export function timeLabel(time: string): string {
  const [hour = 0, minute = 0] = time.split(':').map(Number);
  return `${hour % 12 || 12}:${String(minute).padStart(2, '0')} ${hour < 12 ? 'am' : 'pm'}`;
}

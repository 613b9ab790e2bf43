import { formatMoney } from '../../money/money.ts';

const TITLE_MAX = 120;
const BODY_MAX = 500;

/** One line of at most `most` characters, cut at a space where one stands near the end. */
export function clamp(text: string, most: number): string {
  const tidy = text.replace(/\s+/g, ' ').trim();
  if (tidy.length <= most) return tidy;
  const start = tidy.slice(0, most - 1);
  const space = start.lastIndexOf(' ');
  const kept = space > 0.6 * most ? start.slice(0, space) : start;
  // Half an emoji at the end could be neither stored nor sent.
  return `${kept.replace(/[\uD800-\uDBFF]$/, '').trimEnd()}…`;
}

export const clampTitle = (text: string) => clamp(text, TITLE_MAX);
export const clampBody = (text: string) => clamp(text, BODY_MAX);

/** "-$1,234.50" for an amount in currency units. */
export const money = (amount: number, currency?: string | null): string =>
  formatMoney(amount, currency ?? undefined);

export type Name = string | null | undefined;

/** People are named as the reader's phone names them: the database knows who else has the same first name. */
export const called = (name: Name, fallback = 'A housemate'): string => name?.trim() || fallback;

/** Letters that look like those of the app's name. */
const LOOK_ALIKE: Record<string, string> = {
  һ: 'h',
  н: 'h',
  η: 'h',
  о: 'o',
  ο: 'o',
  ν: 'v',
  ѵ: 'v',
  і: 'i',
  ι: 'i',
};

/** A text as people read it: without letters that nobody sees, and with plain ones for those that look like them. */
const asRead = (text: string): string =>
  text
    .normalize('NFKC')
    .replace(/\p{Default_Ignorable_Code_Point}/gu, '')
    .toLowerCase()
    .replace(/。/g, '.')
    .replace(/[һнηоονѵіι]/g, (letter) => LOOK_ALIKE[letter]!);

/**
 * For whoever may not know the sender. What people call themselves and their groups is theirs to write, so a name that
 * holds an address or begins like the app's own stays out.
 */
export const nameForStrangers = (name: Name, otherwise: string): string =>
  name && !/:\/\/|www\.|[\p{L}\p{N}]\.\p{L}{2}|^[^\p{L}\p{N}]*hovi\b/u.test(asRead(name)) ? name : otherwise;

export const groupNoun = (groupType: Name) => (groupType === 'trip' ? 'trip' : 'house');

export const groupPath = (groupType: Name, groupId: string) =>
  groupType === 'trip' ? `/trip/${groupId}` : '/house';

export function resplitReason(
  name: Name,
  daysAway: number | null | undefined,
  isSubject: boolean,
): string | null {
  if (daysAway === null || daysAway === undefined) return null;
  if (daysAway <= 0) return isSubject ? 'You’re home every day' : `${called(name)} home every day`;
  const days = `${daysAway} day${daysAway === 1 ? '' : 's'}`;
  return isSubject ? `You’re away ${days}` : `${called(name)} away ${days}`;
}

/** The ways to split an expense, and the words for who owes whom. */
import { isMe, type NameOf } from './person-labels';
import type { SplitMode } from './records';
import { listed, plural } from './text';

export type SplitMethod = 'equal' | 'shares' | 'amounts' | 'items' | 'days';

export const METHOD_LABELS: Readonly<Record<SplitMethod, string>> = {
  equal: 'Equally',
  shares: 'Shares',
  amounts: 'Amounts',
  items: 'Items',
  days: 'Days',
};

/** Only a house knows who was home. */
export const methodsFor = (isTrip: boolean): SplitMethod[] =>
  (Object.keys(METHOD_LABELS) as SplitMethod[]).filter((method) => !isTrip || method !== 'days');

/** How an expense split so is stored. */
export function modeOf(method: SplitMethod, everyoneIn: boolean): SplitMode {
  switch (method) {
    case 'equal':
      return everyoneIn ? 'equal' : 'selected';
    // Exact amounts are shares without weights.
    case 'shares':
    case 'amounts':
      return 'shares';
    case 'items':
      return 'custom';
    case 'days':
      return 'prorated';
  }
}

export function splitSummary({
  method,
  people,
  isTrip,
  everyoneIn,
  shares,
}: {
  method: SplitMethod;
  people: number;
  isTrip?: boolean;
  everyoneIn?: boolean;
  shares?: number;
}): string {
  const count = plural(people, 'person', 'people');
  switch (method) {
    case 'equal':
      return `${isTrip && everyoneIn ? 'Everyone' : 'Equally'} · ${count}`;
    case 'shares':
      return `Shares · ${shares ?? people}`;
    case 'amounts':
      return `Amounts · ${count}`;
    case 'items':
      return `Items · ${count}`;
    case 'days':
      return 'By days';
  }
}

type Owes = 'mine' | 'payers' | 'i-owe' | 'owes-me' | 'owes-payer';

/** How a sharer stands to the payer, as the viewer sees it. */
export function owesOf(person: string, payer: string, viewer: string | null | undefined): Owes {
  if (person === payer) return isMe(person, viewer) ? 'mine' : 'payers';
  if (isMe(person, viewer)) return 'i-owe';
  return isMe(payer, viewer) ? 'owes-me' : 'owes-payer';
}

export function owesTitle(
  person: string,
  payer: string,
  viewer: string | null | undefined,
  nameOf: NameOf,
): string {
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

/** "Ana, Ben and Cai" */
export const namesLine = (names: readonly string[]) => listed(names, 'and');

import { toCents } from './money';
import type { ExpenseItemRecord } from './records';
import { handOut, turnOrder, turnStart } from './split';

/** A receipt line as the division reads it. */
export type SplitItem = {
  /** Negative for a discount. */
  priceCents: number;
  /** The line belongs to its owners; without any, to the payer. */
  isPersonal: boolean;
  personalUserIds: readonly string[];
  /** How many units each owner takes. */
  ownerUnits: readonly number[] | null;
  quantity: number | null;
};

/** A saved or still unsaved receipt line, as far as its owners and price go. */
export type OwnedLine = Pick<ExpenseItemRecord, 'price' | 'is_personal'> &
  Partial<Pick<ExpenseItemRecord, 'personal_user_id' | 'personal_user_ids' | 'owner_units' | 'quantity'>>;

/** Stands for the units that no owner took. No account can have this id, and it is in nobody's turn order. */
export const UNCLAIMED_ID = '\u0000unclaimed';

/** In currency units: less than this is what floating point leaves behind. */
const HALF_A_CENT = 0.005;

/** How a line divides by units, or null when its owners share it equally. */
export function unitWeights(item: SplitItem): { ids: string[]; weights: number[] } | null {
  const { isPersonal, personalUserIds: owners, ownerUnits, quantity } = item;
  if (!isPersonal || !ownerUnits?.length || quantity === null || !Number.isInteger(quantity)) return null;
  if (ownerUnits.length !== owners.length) return null;
  if (!ownerUnits.every((units) => Number.isInteger(units) && units >= 1)) return null;
  const unclaimed = quantity - ownerUnits.reduce((total, units) => total + units, 0);
  if (unclaimed < 0) return null;
  return unclaimed === 0
    ? { ids: [...owners], weights: [...ownerUnits] }
    : { ids: [...owners, UNCLAIMED_ID], weights: [...ownerUnits, unclaimed] };
}

/** What the units of a line are worth that no owner took. */
export function unclaimedCents(item: SplitItem): number {
  const units = unitWeights(item);
  if (units?.ids.at(-1) !== UNCLAIMED_ID) return 0;
  return handOut(item.priceCents, units.ids, units.weights, [], 0).parts.at(-1) ?? 0;
}

type ReceiptShares = {
  /** Each owner's personal lines. */
  own: Map<string, number>;
  /** Each sharer's part of everything else. */
  shared: Map<string, number>;
  /** For every line, what it costs each of its owners. */
  parts: Map<string, number>[];
};

/**
 * Personal lines go to their owners. The rest of the total, explained by lines or not, is shared equally, unless the
 * personal lines already use it up: then nothing is shared and the parts may add up to more than the total.
 */
export function receiptShares(
  total: number,
  items: readonly SplitItem[],
  sharers: readonly string[],
  payer: string,
): ReceiptShares {
  const personal = items.filter((item) => item.isPersonal);
  const pool = personal.reduce((left, item) => left - (item.priceCents - unclaimedCents(item)), total);
  const poolSharers = pool > 0 ? sharers : [];

  // One cursor runs through the whole receipt, so that one person does not get the odd cent of every line.
  const order = turnOrder([...personal.flatMap((item) => ownersOf(item, payer)), ...poolSharers]);
  let cursor = turnStart(total, order);
  const divide = (cents: number, ids: readonly string[], weights: readonly number[]) => {
    const division = handOut(cents, ids, weights, order, cursor);
    cursor = division.cursor;
    const parts = new Map<string, number>();
    ids.forEach((id, index) => {
      if (id !== UNCLAIMED_ID) add(parts, id, division.parts[index] ?? 0);
    });
    return parts;
  };

  const own = new Map<string, number>();
  const parts = items.map((item) => {
    if (!item.isPersonal) return new Map<string, number>();
    const owners = ownersOf(item, payer);
    const { ids, weights } = unitWeights(item) ?? { ids: owners, weights: owners.map(() => 1) };
    const line = divide(item.priceCents, ids, weights);
    for (const [id, cents] of line) add(own, id, cents);
    return line;
  });
  const everyoneOnce = poolSharers.map(() => 1);
  return { own, shared: divide(Math.max(pool, 0), poolSharers, everyoneOnce), parts };
}

/** Everybody's whole share of a receipt. */
export function receiptSplit(
  total: number,
  items: readonly SplitItem[],
  sharers: readonly string[],
  payer: string,
): Map<string, number> {
  const { own, shared } = receiptShares(total, items, sharers, payer);
  const shares = new Map(own);
  for (const [id, cents] of shared) add(shares, id, cents);
  return shares;
}

/** Whose line it is; nobody's for a shared one. */
export function itemOwnerIds(item: OwnedLine): string[] {
  if (!item.is_personal) return [];
  if (item.personal_user_ids?.length) return [...item.personal_user_ids];
  return item.personal_user_id ? [item.personal_user_id] : [];
}

export function itemsToSplitInput(items: readonly OwnedLine[]): SplitItem[] {
  return items.map((item) => ({
    priceCents: toCents(item.price),
    isPersonal: item.is_personal,
    personalUserIds: itemOwnerIds(item),
    ownerUnits: item.is_personal ? (item.owner_units ?? null) : null,
    quantity: item.quantity ?? null,
  }));
}

type OwnLine = {
  name: string;
  /** In currency units, not rounded. */
  amount: number;
  /** How many people own the line. */
  owners: number;
  /** How many of the line's units the person takes, when it is divided by units. */
  units?: number;
  quantity?: number;
};

/** Explains a person's share of an itemised expense; amounts are in currency units. */
export function personBreakdown(
  share: number,
  items: readonly (OwnedLine & { name: string })[],
  person: string,
  payer: string,
): { own: OwnLine[]; shared: number } {
  const own = items.flatMap((item): OwnLine[] => {
    const owners = itemOwnerIds(item);
    const isTheirs = owners.includes(person) || (owners.length === 0 && person === payer);
    if (!item.is_personal || !isTheirs) return [];
    const count = Math.max(owners.length, 1);
    const [input] = itemsToSplitInput([item]);
    const division = input ? unitWeights(input) : null;
    if (!division) return [{ name: item.name, amount: item.price / count, owners: count }];
    const units = division.weights.reduce(
      (total, weight, index) => (division.ids[index] === person ? total + weight : total),
      0,
    );
    const quantity = Number(item.quantity);
    return [{ name: item.name, amount: (item.price * units) / quantity, owners: count, units, quantity }];
  });
  const rest = own.reduce((left, line) => left - line.amount, share);
  return { own, shared: rest > HALF_A_CENT ? rest : 0 };
}

function ownersOf(item: SplitItem, payer: string): readonly string[] {
  return item.personalUserIds.length > 0 ? item.personalUserIds : [payer];
}

function add(shares: Map<string, number>, id: string, cents: number): void {
  shares.set(id, (shares.get(id) ?? 0) + cents);
}

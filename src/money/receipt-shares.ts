import { toCents } from './money';
import type { ExpenseItemRecord } from './records';
import { handOut, turnOrder, turnStart } from './split';
import { listed, textOrder } from './text';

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

/** Less than this is what floating point leaves behind. */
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

/** Divides cents by weights: a part for each id. */
type Divide = (cents: number, ids: readonly string[], weights: readonly number[]) => readonly number[];

/** What a line leaves for everybody. */
const sharedCents = (item: SplitItem): number => (item.isPersonal ? unclaimedCents(item) : item.priceCents);

/**
 * What everybody shares: the lines of nobody, the units that nobody took, and what no line explains. Where discounts are
 * more than all else of it they are for those who own lines, and leave the rest as it is. Below nothing when the lines come
 * to more than the total.
 */
export function sharedPool(total: number, items: readonly SplitItem[]): number {
  const unexplained = items.reduce((left, { priceCents }) => left - priceCents, total);
  const parts = items.map(sharedCents);
  const pool = unexplained + sumOf(parts);
  return pool >= 0 || unexplained < 0 ? pool : unexplained + sumOf(parts.filter((cents) => cents > 0));
}

type ReceiptShares = {
  /** Each owner's personal lines, and their part of the vouchers. */
  own: Map<string, number>;
  /** Each sharer's part of everything else. */
  shared: Map<string, number>;
  /** For every line, what it costs each of its owners. */
  parts: Map<string, number>[];
  /** What shared discounts take off those who own lines, when they are more than all else that is shared. */
  vouchers: Map<string, number>;
};

/**
 * Personal lines go to their owners, and the rest of the total, explained by lines or not, is shared equally. Then come
 * the discounts that several people share, the ones on the fewest first, and last the vouchers: equal parts, but for nobody
 * more than they have, as long as together they have enough. What owners can't take of a voucher goes to the others. Lines
 * above the total are paid in full: then nothing is shared, and the parts add up to more than the total.
 */
function divideReceipt(
  total: number,
  items: readonly SplitItem[],
  sharers: readonly string[],
  payer: string,
  divide: Divide,
): ReceiptShares {
  const parts = items.map(() => new Map<string, number>());
  const shared = new Map<string, number>();
  const vouchers = new Map<string, number>();
  const charge = (
    to: Map<string, number>,
    cents: number,
    ids: readonly string[],
    weights: readonly number[],
  ) =>
    divide(cents, ids, weights).forEach((part, place) => {
      if (ids[place] !== UNCLAIMED_ID) add(to, ids[place]!, part);
    });
  const sums = () => sumsOf([...parts, shared, vouchers]);
  const takeOff = (to: Map<string, number>, cents: number, ids: readonly string[]) =>
    charge(to, cents, ids, discountWeights(-cents, ids, sums()));
  const takeOffTheRest = (to: Map<string, number>, ids: readonly string[]) => {
    const all = sums();
    const tooMuch = sumOf([...all.values()]) - total;
    const cents = Math.min(tooMuch, sumOf(ids.map((id) => Math.max(0, all.get(id) ?? 0))));
    if (cents > HALF_A_CENT) takeOff(to, -cents, ids);
  };

  const discounts = jointDiscounts(items);
  items.forEach((item, index) => {
    if (!item.isPersonal || discounts.includes(index)) return;
    const owners = ownersOf(item, payer);
    const { ids, weights } = unitWeights(item) ?? { ids: owners, weights: owners.map(() => 1) };
    charge(parts[index]!, item.priceCents, ids, weights);
  });
  const pool = sharedPool(total, items);
  if (pool > 0) {
    const once = sharers.map(() => 1);
    charge(shared, pool, sharers, once);
  }
  for (const index of discounts)
    takeOff(parts[index]!, items[index]!.priceCents, items[index]!.personalUserIds);
  if (pool >= 0) {
    takeOffTheRest(vouchers, [...sumsOf(parts).keys()]);
    takeOffTheRest(shared, sharers);
  }
  return { own: sumsOf([...parts, vouchers]), shared, parts, vouchers };
}

/** Where the discounts stand that several people share, on the fewest first. */
function jointDiscounts(items: readonly SplitItem[]): number[] {
  const ownersAt = (index: number) => items[index]!.personalUserIds;
  const names = (index: number) => [...ownersAt(index)].sort().join();
  return [...items.keys()]
    .filter((index) => {
      const item = items[index]!;
      return item.isPersonal && item.priceCents < 0 && ownersAt(index).length > 1 && !unitWeights(item);
    })
    .sort((a, b) => ownersAt(a).length - ownersAt(b).length || textOrder(names(a), names(b)));
}

/** Equal parts of a discount, but for nobody more than they have, as long as together they have enough. */
function discountWeights(cents: number, ids: readonly string[], all: ReadonlyMap<string, number>): number[] {
  const have = ids.map((id) => Math.max(0, all.get(id) ?? 0));
  const over = have.reduce((left, most) => left - most, cents);
  if (over > 0) return have.map((most) => most * have.length + over);
  let left = cents;
  let people = have.length;
  for (const least of [...have].sort((a, b) => a - b)) {
    if (people === 1 || least * people >= left) break;
    left -= least;
    people -= 1;
  }
  return have.map((most) => Math.min(most * people, left));
}

/** The same down to parts of a cent. */
export const exactShares = (
  total: number,
  items: readonly SplitItem[],
  sharers: readonly string[],
  payer: string,
): ReceiptShares =>
  divideReceipt(total, items, sharers, payer, (cents, _, weights) => {
    const all = weights.reduce((sum, weight) => sum + weight, 0);
    return weights.map((weight) => (cents * weight) / all);
  });

/** Everybody's part of a receipt in whole cents. */
export function receiptShares(
  total: number,
  items: readonly SplitItem[],
  sharers: readonly string[],
  payer: string,
): ReceiptShares {
  // One cursor runs through the whole receipt, so that one person does not get the odd cent of every line.
  const owners = items.flatMap((item) => (item.isPersonal ? ownersOf(item, payer) : []));
  const order = turnOrder([...owners, ...(sharedPool(total, items) > 0 ? sharers : [])]);
  let cursor = turnStart(total, order);
  return divideReceipt(total, items, sharers, payer, (cents, ids, weights) => {
    const division = handOut(cents, ids, weights, order, cursor);
    cursor = division.cursor;
    return division.parts;
  });
}

/** Everybody's whole share of a receipt. */
export function receiptSplit(
  total: number,
  items: readonly SplitItem[],
  sharers: readonly string[],
  payer: string,
): Map<string, number> {
  const { own, shared } = receiptShares(total, items, sharers, payer);
  return sumsOf([own, shared]);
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

/** Explains a person's share of an itemised expense, of all its shares in cents; amounts are in currency units. */
export function personBreakdown(
  shares: ReadonlyMap<string, number>,
  items: readonly (OwnedLine & { name: string })[],
  person: string,
  payer: string,
  sharers: readonly string[] = [...shares.keys()],
): { own: OwnLine[]; shared: number } {
  const lines = itemsToSplitInput(items);
  const total = [...shares.values()].reduce((sum, cents) => sum + cents, 0);
  const { parts, vouchers } = exactShares(total, lines, sharers, payer);
  const own = items.flatMap((item, index): OwnLine[] => {
    const cents = parts[index]!.get(person);
    if (cents === undefined) return [];
    const line = { name: item.name, amount: cents / 100, owners: Math.max(itemOwnerIds(item).length, 1) };
    const division = unitWeights(lines[index]!);
    if (!division) return [line];
    return [
      { ...line, units: division.weights[division.ids.indexOf(person)], quantity: Number(item.quantity) },
    ];
  });
  const credit = vouchers.get(person);
  if (credit) {
    const names = items.filter((_, index) => sharedCents(lines[index]!) < 0).map(({ name }) => name);
    own.push({ name: listed(names, 'and'), amount: credit / 100, owners: vouchers.size });
  }
  const rest = own.reduce((left, line) => left - line.amount, (shares.get(person) ?? 0) / 100);
  return { own, shared: Math.abs(rest) > HALF_A_CENT ? rest : 0 };
}

function ownersOf(item: SplitItem, payer: string): readonly string[] {
  return item.personalUserIds.length > 0 ? item.personalUserIds : [payer];
}

function sumsOf(parts: readonly ReadonlyMap<string, number>[]): Map<string, number> {
  const sums = new Map<string, number>();
  for (const part of parts) for (const [id, cents] of part) add(sums, id, cents);
  return sums;
}

const sumOf = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0);

function add(shares: Map<string, number>, id: string, cents: number): void {
  shares.set(id, (shares.get(id) ?? 0) + cents);
}

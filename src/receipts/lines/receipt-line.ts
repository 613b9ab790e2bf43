/** The lines of a receipt while somebody says whose they are. */

import type { ExpenseItemRecord } from '@/core/records';
import { toCents } from '@/money/money';
import { receiptShares } from '@/money/receipt-shares';
import type { LineKind, ReceiptParseItem } from '../records';
import { formatItemName } from './item-name';
import {
  assigneesOf,
  fittedUnits,
  isDeleted,
  type LineState,
  type MoneyLine,
  splitItemOf,
} from './line-state';
import { type Measure, NO_MEASURE, withPrice } from './measures';

type Priced = Pick<ReceiptParseItem, 'name' | 'price' | 'basePrice' | 'adjustments'>;

export type ReceiptLine = Omit<ReceiptParseItem, 'kind'> & {
  /** Stays with the line, and is never given to another. */
  uid: number;
  /** Absent on lines that were typed in or come from a saved expense. */
  kind?: LineKind;
  state: LineState;
  /** Typed in, not read. */
  added?: boolean;
  /** Read, and then changed by hand. */
  edited?: boolean;
  /** What was read, while it is edited. */
  scanned?: Priced;
  /** Whose it was before it was removed. */
  removedFrom?: LineState;
};

/** Added, and nothing was typed for it. */
export const isBlankLine = ({ added, name, price }: Pick<ReceiptLine, 'added' | 'name' | 'price'>): boolean =>
  !!added && !name.trim() && price === 0;

/** A line of the bill that is no product: a fee, a tip, rounding … */
export const isAdjustmentLine = ({ kind }: { kind?: LineKind }): boolean => !!kind && kind !== 'product';

/** The name to show: as typed, else a tidied form of what was read. */
export const reviewItemName = ({ name, added, edited }: Pick<ReceiptLine, 'name' | 'added' | 'edited'>) =>
  added || edited ? name : formatItemName(name);

export const moneyLineOf = ({ price, state, quantity }: ReceiptLine): MoneyLine => ({
  priceCents: toCents(price),
  state,
  quantity,
});

/** A name and a price typed for a line. Typing what was read again takes the line back to the read one. */
export function applyItemEdit<Line extends Priced & Pick<ReceiptLine, 'added' | 'edited' | 'scanned'>>(
  line: Line,
  name: string,
  price: number,
  display: (name: string) => string = (text) => text,
): Line {
  const samePrice = toCents(price) === toCents(line.price);
  const next = {
    ...line,
    name,
    price,
    basePrice: samePrice ? line.basePrice : price,
    adjustments: samePrice ? line.adjustments : [],
  };
  if (line.added) return next;
  const { basePrice, adjustments } = line;
  const scanned = line.scanned ?? { name: line.name, price: line.price, basePrice, adjustments };
  const asRead =
    (name === scanned.name || name === display(scanned.name)) && toCents(price) === toCents(scanned.price);
  return asRead
    ? { ...line, ...scanned, edited: false, scanned: undefined }
    : { ...next, edited: true, scanned };
}

type PersonCents = { userId: string; cents: number };

export type ReviewSummary = {
  /** What everybody owes in all. */
  people: PersonCents[];
  /** What the owners of lines owe for these. */
  assigned: PersonCents[];
  /** What nobody owns. */
  sharedCents: number;
  /** Each sharer's part of it. */
  pooled: ReadonlyMap<string, number>;
  /** Shared discounts are more than all else that is shared, and on those who own lines. */
  hasVouchers: boolean;
};

/** Who owes what when the lines are all there is. */
export function reviewSummary(lines: readonly MoneyLine[], sharerIds: readonly string[]): ReviewSummary {
  const kept = lines.filter(({ state }) => !isDeleted(state));
  const total = kept.reduce((sum, { priceCents }) => sum + priceCents, 0);
  // The payer stands in for owners that a line lacks, and every personal line here has some.
  const { own, shared, vouchers } = receiptShares(total, kept.map(splitItemOf), sharerIds, '');
  const people = new Map<string, number>();
  for (const part of [own, shared]) {
    for (const [userId, cents] of part) people.set(userId, (people.get(userId) ?? 0) + cents);
  }
  const assigned = personCents(own);
  const ownCents = assigned.reduce((sum, { cents }) => sum + cents, 0);
  return {
    people: personCents(people),
    assigned,
    sharedCents: total - ownCents,
    pooled: shared,
    hasVouchers: vouchers.size > 0,
  };
}

const personCents = (cents: ReadonlyMap<string, number>): PersonCents[] =>
  [...cents].map(([userId, amount]) => ({ userId, cents: amount }));

/** A line as an expense keeps it. */
export type SavedLine = Omit<ExpenseItemRecord, 'id' | 'expense_id' | 'quantity'> & {
  quantity: number | null;
};

/** The measure as it is kept: with what each piece came to in the end, since what was taken off is not. */
export const paidMeasure = ({ price, basePrice, quantity, unitPrice, unit }: ReceiptLine): Measure => {
  if (quantity === null) return NO_MEASURE;
  const measure = { quantity, unitPrice, unit };
  return toCents(price) === toCents(basePrice) ? measure : withPrice(measure, price);
};

export const itemisedSave = (lines: readonly ReceiptLine[]): SavedLine[] =>
  lines
    .filter((line) => !isDeleted(line.state) && !isBlankLine(line))
    .map((line) => {
      const { name, price, state, added, edited } = line;
      const { quantity, unitPrice, unit } = paidMeasure(line);
      return {
        name,
        price,
        ...ownerFields(state, quantity),
        quantity,
        unit_price: unitPrice,
        unit,
        source: added ? 'manual' : edited ? 'edited' : 'scan',
      };
    });

function ownerFields(state: LineState, quantity: number | null) {
  const owners = assigneesOf(state);
  const units = fittedUnits(state, quantity);
  return {
    is_personal: owners.length > 0,
    personal_user_id: owners[0] ?? null,
    personal_user_ids: owners.length > 0 ? [...owners] : null,
    owner_units: units && [...units],
  };
}

import { REST_LINE } from '@/money/friend-split';
import { toCents, toDollars } from '@/money/money';
import { allocate } from '@/money/split';
import { cutText } from '@/money/text';
import {
  assigneesOf,
  fittedUnits,
  isDeleted,
  NO_MEASURE,
  paidMeasure,
  type ReceiptLine,
  type ReceiptParseItem,
  reviewItemName,
} from '@/receipts';

const ITEM_NAME_MAX = 80;

/** A line of the bill as it is saved. */
export type SavedItem = {
  name: string;
  cents: number;
  /** Nobody: everyone shares it. */
  owners: string[];
  /** How many each owner takes. */
  units?: number[];
  quantity?: number;
  unitPrice?: number | null;
  unit?: 'kg' | 'l' | null;
};

type Measure = Pick<ReceiptParseItem, 'quantity' | 'unit' | 'unitPrice'>;

/** The measure of a saved item as lines have it. */
export const measureOf = ({
  quantity,
  unitPrice,
  unit,
}: Omit<Measure, 'unit'> & { unit: string | null }): Measure => ({
  quantity,
  unitPrice,
  unit: unit === 'kg' || unit === 'l' ? unit : null,
});

/** A line that nobody has read from a photo. */
export const plainLine = (name: string, cents: number, measure: Partial<Measure> = {}): ReceiptParseItem => ({
  ...NO_MEASURE,
  ...measure,
  kind: 'product',
  name,
  price: toDollars(cents),
  basePrice: toDollars(cents),
  voided: false,
  adjustments: [],
});

type Priced = { price: number; voided?: boolean; quantity?: number | null };

/** Takes what is off the whole bill, be it two cents of rounding, off its products: no line here is below nothing. */
export function withoutCredits<Line extends Priced>(lines: readonly Line[]): readonly Line[] {
  const isCredit = ({ price, voided }: Line) => !voided && price < 0;
  const products = lines.filter(({ price, voided }) => !voided && price > 0);
  const weights = products.map(({ price }) => toCents(price));
  const credit = lines.filter(isCredit).reduce((sum, { price }) => sum - toCents(price), 0);
  if (credit === 0 || credit >= weights.reduce((sum, cents) => sum + cents, 0)) return lines;
  const parts = allocate(credit, weights);
  return lines
    .filter((line) => !isCredit(line))
    .map((line) => {
      const at = products.indexOf(line);
      if (at < 0) return line;
      const cents = (weights[at] ?? 0) - (parts[at] ?? 0);
      const { quantity } = line;
      return {
        ...line,
        price: toDollars(cents),
        ...(quantity && { unitPrice: toDollars(cents / quantity) }),
      };
    });
}

export const isLive = ({ state, price }: ReceiptLine): boolean => !isDeleted(state) && toCents(price) > 0;

/** The lines with the people who have a share, and what they leave of the bill. */
export function savedItems(
  lines: readonly ReceiptLine[],
  shares: ReadonlyMap<string, number>,
  restCents: number,
): SavedItem[] {
  const items = lines.filter(isLive).map((line): SavedItem => {
    const { state } = line;
    const { quantity, unitPrice, unit } = paidMeasure(line);
    const has = assigneesOf(state).map((owner) => shares.has(owner));
    const owners = assigneesOf(state).filter((_, index) => has[index]);
    const units = fittedUnits(state, quantity)?.filter((_, index) => has[index]);
    return {
      name: cutText(reviewItemName(line).trim() || 'Item', ITEM_NAME_MAX),
      cents: toCents(line.price),
      owners,
      ...(units && owners.length > 0 && { units }),
      ...(quantity !== null && { quantity, unitPrice, unit }),
    };
  });
  return restCents > 0 ? [...items, { name: REST_LINE, cents: restCents, owners: [] }] : items;
}

/** Saved items as they were typed: without what they left of the bill. */
export function savedLines<Item extends { name: string; owners: readonly unknown[] }>(
  items: readonly Item[],
): Item[] {
  const last = items.at(-1);
  return last?.name === REST_LINE && last.owners.length === 0 ? items.slice(0, -1) : [...items];
}

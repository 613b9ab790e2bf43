/** Correcting a receipt line by hand. */
import { toCents, toDollars } from '@/money/money';
import { formatItemName } from './item-name';
import type { LineState } from './line-state';
import { assigneesOf, unitsOf, wholeLine } from './line-state';
import { canSplitByUnit, fitUnits, type Measure, NO_MEASURE, withPrice, withQuantity } from './measures';
import { applyItemEdit, isAdjustmentLine, type ReceiptLine, reviewItemName } from './receipt-line';

/** What the fields of the edit panel hold. */
export type LineTexts = {
  name: string;
  price: string;
  /** The price is taken off the bill. */
  isDiscount: boolean;
  quantity: string;
};

export const NO_TEXTS: LineTexts = { name: '', price: '', isDiscount: false, quantity: '' };

const MAX_COUNT = 9999;

/** Whether the line can say how many pieces it is. */
export const isCountable = (line: Pick<ReceiptLine, 'unit' | 'kind'>): boolean =>
  !line.unit && !isAdjustmentLine(line);

export function textsOf(line: ReceiptLine): LineTexts {
  const { price, quantity, unit } = line;
  return {
    name: reviewItemName(line),
    price: price ? Math.abs(price).toFixed(2) : '',
    isDiscount: price < 0,
    quantity: !unit && quantity !== null && Number.isInteger(quantity) ? String(quantity) : '',
  };
}

/** Whether a price was typed for a new line, and not what it is for. */
export const lacksName = (line: ReceiptLine, { name, price }: Pick<LineTexts, 'name' | 'price'>): boolean =>
  !!line.added && !line.name.trim() && !name.trim() && typedCentsOf(price) > 0;

const typedCentsOf = (price: string): number => toCents(Number.parseFloat(price.replace(',', '.')));

/** The line as typed; the same line when nothing was changed. */
export function editedLine(from: ReceiptLine, texts: LineTexts): ReceiptLine {
  const typedCents = typedCentsOf(texts.price);
  const isTurned = typedCents > 0 && texts.isDiscount !== from.price < 0;
  const line = isTurned ? turned(from) : from;
  const shownName = reviewItemName(line);
  const name = texts.name.trim() || shownName;
  const typedPrice = typedCents >= 0 ? toDollars(texts.isDiscount ? -typedCents : typedCents) : line.price;
  const priceChanged = toCents(typedPrice) !== toCents(line.price);

  const countable = isCountable(line);
  const quantity = validQuantity(countable ? Number.parseInt(texts.quantity, 10) : line.quantity);
  const quantityChanged = quantity !== line.quantity;
  if (name === shownName && !priceChanged && !quantityChanged) return line;

  const { measure, price } = remeasured(line, {
    price: priceChanged ? typedPrice : null,
    quantity,
    recounted: countable && quantityChanged,
  });
  const edited = { ...applyItemEdit(line, name, price, formatItemName), ...measure };
  return { ...edited, state: refitted(line.state, measure) };
}

/** A product as a discount, and the other way round. */
function turned(line: ReceiptLine): ReceiptLine {
  if (!isAdjustmentLine(line)) return { ...line, ...NO_MEASURE, kind: 'bill_discount' };
  return line.kind === 'bill_discount' ? { ...line, kind: 'product' } : line;
}

function remeasured(
  { quantity, unitPrice, unit, price }: ReceiptLine,
  typed: { price: number | null; quantity: number | null; recounted: boolean },
): { measure: Measure; price: number } {
  const measure: Measure = { quantity, unitPrice, unit };
  if (typed.price !== null) {
    return {
      measure: typed.quantity ? withPrice({ ...measure, quantity: typed.quantity }, typed.price) : NO_MEASURE,
      price: typed.price,
    };
  }
  return typed.recounted ? withQuantity(measure, price, typed.quantity) : { measure, price };
}

/** Owners who had pieces of a line keep those that are left of them. */
function refitted(state: LineState, { quantity, unit }: Measure): LineState {
  const units = unitsOf(state);
  if (!units) return state;
  if (quantity === null || !canSplitByUnit({ quantity, unit })) return wholeLine(state);
  const fitted = fitUnits(assigneesOf(state), units, quantity);
  return fitted.owners.length > 0 ? { assigned: fitted.owners, units: fitted.units } : 'shared';
}

const validQuantity = (quantity: number | null): number | null =>
  quantity !== null && quantity >= 1 ? Math.min(quantity, MAX_COUNT) : null;

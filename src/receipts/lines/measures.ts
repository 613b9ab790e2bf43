/** How much of something a receipt line stands for: pieces, or a weight or volume. */
import { moneySign, toCents, toDollars } from '@/money/money';

type Unit = 'kg' | 'l';

export type Measure = {
  quantity: number | null;
  /** In currency units, per piece, kilogram or litre. */
  unitPrice: number | null;
  /** Null: the quantity counts pieces. */
  unit: Unit | null;
};

export const NO_MEASURE: Measure = { quantity: null, unitPrice: null, unit: null };

/** The largest count of pieces that can be divided among owners. */
export const MAX_UNITS = 99;

const MAX_QUANTITY = 9999;

const WRITTEN_UNITS: Readonly<Record<string, { unit: Unit; factor: number }>> = {
  ...spellings('kg', 1, 'kg', 'kgs', 'kilo', 'kilos'),
  ...spellings('kg', 0.001, 'g', 'gm', 'gram', 'grams'),
  ...spellings('l', 1, 'l', 'lt', 'ltr', 'ltrs', 'litre', 'litres', 'liter', 'liters'),
  ...spellings('l', 0.001, 'ml'),
};

type WrittenMeasure = {
  quantity?: number | null;
  unitPrice?: number | null;
  /** As written: "kg", "500g". */
  unit?: string | null;
  /** What the unit price is for, as written: "100g". */
  priceUnit?: string | null;
};

/** A measure as readers find it, in pieces, kilograms or litres. */
export function cleanMeasure({ quantity, unitPrice, unit, priceUnit }: WrittenMeasure): Measure {
  if (!isPositive(quantity) || quantity > MAX_QUANTITY) return NO_MEASURE;
  const written = writtenUnit(unit);
  const basis = writtenUnit(priceUnit) ?? written;
  const clean = round3(quantity * (written?.factor ?? 1));
  if (clean <= 0) return NO_MEASURE;
  return {
    quantity: clean,
    unitPrice: isPositive(unitPrice) ? roundCents(unitPrice / (basis?.factor ?? 1)) : null,
    unit: written?.unit ?? basis?.unit ?? (Number.isInteger(clean) ? null : 'kg'),
  };
}

/** Whether each owner can take a number of pieces. */
export const canSplitByUnit = ({ quantity, unit }: Pick<Measure, 'quantity' | 'unit'>): boolean =>
  !unit && quantity !== null && Number.isInteger(quantity) && quantity >= 2 && quantity <= MAX_UNITS;

type Counted = Pick<Measure, 'quantity' | 'unit'>;

/** A single piece goes without saying. */
const countOf = ({ quantity, unit }: Counted): number | null =>
  !unit && quantity !== null && Number.isInteger(quantity) && quantity > 1 ? quantity : null;

/** "3× ", before a line's name. */
export function countPrefix(measure: Counted): string {
  const count = countOf(measure);
  return count ? `${count}× ` : '';
}

/** "$2.50 each", "1.234 kg · $3.00/kg" */
export function measureCaption(measure: Measure, price: number, currency?: string): string | null {
  const { quantity, unitPrice, unit } = measure;
  const money = (amount: number) => `${moneySign(currency)}${amount.toFixed(2)}`;
  if (quantity === null) return null;
  if (unit) return `${round3(quantity)} ${unit}${unitPrice === null ? '' : ` · ${money(unitPrice)}/${unit}`}`;
  const count = countOf(measure);
  return count ? `${money(unitPrice ?? roundCents(price / count))} each` : null;
}

/** After another quantity was typed: the price of one piece stays. */
export function withQuantity(
  measure: Measure,
  price: number,
  quantity: number | null,
): { measure: Measure; price: number } {
  if (!isPositive(quantity)) return { measure: NO_MEASURE, price };
  const before = isPositive(measure.quantity) ? measure.quantity : 1;
  const unitPrice = roundCents(measure.unitPrice ?? price / before);
  const clean = round3(quantity);
  return { measure: { ...measure, quantity: clean, unitPrice }, price: roundCents(unitPrice * clean) };
}

/** After another price was typed: the quantity stays. */
export const withPrice = (measure: Measure, price: number): Measure =>
  isPositive(measure.quantity) ? { ...measure, unitPrice: roundCents(price / measure.quantity) } : measure;

/** Takes pieces away from the last owners until there are no more than the quantity. */
export function fitUnits(
  owners: readonly string[],
  units: readonly number[],
  quantity: number,
): { owners: string[]; units: number[] } {
  const counts = owners.map((_, index) => Math.max(0, Math.floor(units[index] ?? 0)));
  let excess = counts.reduce((total, count) => total + count, 0) - quantity;
  for (let index = counts.length - 1; index >= 0 && excess > 0; index -= 1) {
    const taken = Math.min(excess, counts[index] ?? 0);
    counts[index] = (counts[index] ?? 0) - taken;
    excess -= taken;
  }
  return {
    owners: owners.filter((_, index) => counts[index]),
    units: counts.filter((count) => count > 0),
  };
}

function writtenUnit(written: string | null | undefined): { unit: Unit; factor: number } | null {
  const match = /^(\d+(?:\.\d+)?)?([a-z]+)$/.exec((written ?? '').toLowerCase().replace(/\s/g, ''));
  const known = match?.[2] && Object.hasOwn(WRITTEN_UNITS, match[2]) ? WRITTEN_UNITS[match[2]] : null;
  const multiplier = Number(match?.[1] ?? 1);
  return known && multiplier > 0 ? { unit: known.unit, factor: known.factor * multiplier } : null;
}

function spellings(unit: Unit, factor: number, ...words: string[]) {
  return Object.fromEntries(words.map((word) => [word, { unit, factor }]));
}

const isPositive = (value: number | null | undefined): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value > 0;
const round3 = (value: number) => Math.round(value * 1000) / 1000;
const roundCents = (amount: number) => toDollars(toCents(amount));

/** Receipt lines while their rows are still being read. */
import { toDollars } from '@/money/money';
import { withoutCount } from '../lines/item-name';
import { cleanMeasure, NO_MEASURE } from '../lines/measures';
import type { AdjustmentKind, LineAdjustment, LineKind, ReceiptParseItem } from '../records';

export type WorkLine = {
  line: LineKind;
  name: string;
  /** As printed. */
  baseCents: number;
  quantity: number | null;
  unitCents: number | null;
  /** What the unit price is for, as printed: "kg", "100g", "ea" … */
  unit: string | null;
  voided: boolean;
  adjustments: LineAdjustment[];
  /** A promotion was spread over it: it takes part in no other. */
  promoLocked: boolean;
  /** Printed with a currency sign, which proves that its first digit is one. */
  signed: boolean;
};

export const workLine = (line: LineKind, name: string, baseCents: number, signed = true): WorkLine => ({
  line,
  name,
  baseCents,
  quantity: null,
  unitCents: null,
  unit: null,
  voided: false,
  adjustments: [],
  promoLocked: false,
  signed,
});

export const currentCents = ({ voided, baseCents, adjustments }: WorkLine): number =>
  voided ? 0 : adjustments.reduce((cents, { amountCents }) => cents + amountCents, baseCents);

export const sumOf = (lines: readonly WorkLine[]): number =>
  lines.reduce((total, line) => total + currentCents(line), 0);

/** What was taken off them. */
export const savingsOf = (lines: readonly WorkLine[]): number =>
  lines
    .flatMap(({ adjustments }) => adjustments)
    .reduce((total, { amountCents }) => total + Math.max(0, -amountCents), 0);

export const isProduct = ({ line }: WorkLine): boolean => line === 'product';
export const isLive = ({ voided }: WorkLine): boolean => !voided;

/**
 * What a dollar sign that was read as a digit adds to an amount: "$12.50" read as "812.50" adds 800. Too small amounts
 * show none.
 */
export function leadingDigitCents(cents: number): number | null {
  if (cents < 1000) return null;
  const dollars = String(Math.floor(cents / 100));
  return Number(dollars[0]) * 10 ** (dollars.length - 1) * 100;
}

/** The longer words of a name, by which rows about the same product are recognised. */
export const nameTokens = (name: string): string[] =>
  name
    .toUpperCase()
    .split(/[^A-Z0-9]+/)
    .filter((token) => token.length >= 4);

/** How many of the tokens another name has too, in full or shortened. */
export const matchCount = (tokens: readonly string[], others: readonly string[]): number =>
  tokens.filter((token) => others.some((other) => token.startsWith(other) || other.startsWith(token))).length;

export const sharesToken = (tokens: readonly string[], name: string): boolean =>
  matchCount(tokens, nameTokens(name)) > 0;

export const adjustLine = (line: WorkLine, kind: AdjustmentKind, label: string, amountCents: number) =>
  void line.adjustments.push({ kind, label, amountCents: amountCents + 0 });

export function parsedItem(work: WorkLine): ReceiptParseItem {
  const { line, name, baseCents, quantity, unitCents, unit, voided, adjustments } = work;
  const isMeasured = !!unit && unit !== 'ea';
  const measured = {
    quantity,
    unitPrice: unitCents === null ? null : toDollars(unitCents),
    unit: isMeasured ? (unit === 'l' || unit === 'ml' ? unit : 'kg') : null,
    priceUnit: isMeasured ? unit : null,
  };
  const amount = line === 'product' ? cleanMeasure(measured) : NO_MEASURE;
  return {
    kind: line,
    name: amount.unit ? name : withoutCount(name, amount.quantity),
    price: toDollars(currentCents(work)),
    basePrice: toDollars(baseCents),
    ...amount,
    voided,
    adjustments,
  };
}

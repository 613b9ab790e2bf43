/** Receipt lines while their rows are still being read. */
import { toDollars } from '@/money/money';
import { allocate } from '@/money/split';
import { withoutCount } from '../lines/item-name';
import { cleanMeasure, NO_MEASURE } from '../lines/measures';
import type { AdjustmentKind, LineAdjustment, LineKind, ReceiptParseItem } from '../records';
import type { Modifier } from './classify-row';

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

/** The product that a descriptor fits best. */
export function findByDescriptor(lines: readonly WorkLine[], descriptor: string): WorkLine | undefined {
  const tokens = nameTokens(descriptor);
  let best: { line: WorkLine; count: number } | undefined;
  for (const line of lines.filter(isProduct)) {
    const count = matchCount(tokens, nameTokens(line.name));
    if (count > (best?.count ?? 0)) best = { line, count };
  }
  return best?.line;
}

/** The line that a void takes back: the latest one of that price, else of that name. */
export function voidTargetByName(
  lines: readonly WorkLine[],
  name: string,
  cents: number,
): WorkLine | undefined {
  const tokens = nameTokens(name);
  const named = lines
    .filter((line) => isProduct(line) && isLive(line) && sharesToken(tokens, line.name))
    .reverse();
  const prices = [cents, cents - (leadingDigitCents(cents) ?? 0)];
  return (cents > 0 ? named.find((line) => prices.includes(currentCents(line))) : undefined) ?? named[0];
}

/** Puts a modifier on its line. A warning comes back when a promotion finds too few lines. */
export function attach(lines: readonly WorkLine[], target: WorkLine, row: Modifier): string | null {
  const size = Math.abs(row.cents ?? 0);
  const adjust = (cents: number) => adjustLine(target, row.adjustment, row.label, cents);
  switch (row.adjustment) {
    case 'weight':
    case 'quantity':
      measure(target, row);
      adjust(0);
      return null;
    case 'void':
      adjust(0 - currentCents(target));
      target.voided = true;
      return null;
    case 'deposit':
      adjust(size);
      return null;
  }
  if (row.multibuy) return applyMultibuy(lines, target, row, row.multibuy);
  const tokens = nameTokens(row.descriptor);
  const named = lines.filter((line) => isProduct(line) && isLive(line) && sharesToken(tokens, line.name));
  if (row.adjustment === 'promotion' && size > 0 && named.length > 1) spread(named, row.label, -size);
  else adjust(0 - size);
  return null;
}

function measure(target: WorkLine, { quantity, unit, unitCents, cents, impliedCents }: Modifier): void {
  // Beside the name stood the price of one, and here stands what they cost together.
  if (cents !== null && cents === impliedCents && target.baseCents === unitCents) target.baseCents = cents;
  target.quantity = quantity ?? target.quantity;
  target.unit = unit || target.unit;
  if (unitCents !== null) target.unitCents = unitCents;
  else if (cents !== null && quantity) target.unitCents = Math.round(cents / quantity);
}

/** "2 for $5": the lines that it is about cost the group price together. */
function applyMultibuy(
  lines: readonly WorkLine[],
  target: WorkLine,
  row: Modifier,
  { count, cents: groupCents }: { count: number; cents: number },
): string | null {
  if (!target.promoLocked && !target.voided && target.quantity === count) {
    const change = groupCents - currentCents(target);
    if (change !== 0) spread([target], row.label, change);
    return null;
  }
  const printed = row.cents !== null && row.cents < 0 ? row.cents : null;
  const group = multibuyGroup(lines, target, row.descriptor, count);
  if (group.length < count) {
    if (printed === null) return `Could not match "${row.label}" to ${count} items — left prices as printed.`;
    adjustLine(target, 'promotion', row.label, printed);
    return null;
  }
  const change = printed ?? groupCents - sumOf(group);
  if (change !== 0) spread(group, row.label, change);
  return null;
}

function multibuyGroup(lines: readonly WorkLine[], target: WorkLine, descriptor: string, count: number) {
  const free = (line: WorkLine) => isProduct(line) && isLive(line) && !line.promoLocked;
  const tokens = nameTokens(descriptor);
  const named = lines.filter((line) => free(line) && sharesToken(tokens, line.name)).slice(0, count);
  if (tokens.length > 0 && named.length === count) return named;
  const upToTarget = lines.slice(0, lines.indexOf(target) + 1).filter(free);
  return upToTarget.slice(Math.max(0, upToTarget.length - count));
}

/** Divides a promotion among lines by their prices. */
function spread(group: readonly WorkLine[], label: string, cents: number): void {
  const parts = allocate(
    Math.abs(cents),
    group.map((line) => Math.max(1, currentCents(line))),
  );
  group.forEach((line, index) => {
    adjustLine(line, 'promotion', label, Math.sign(cents) * (parts[index] ?? 0));
    line.promoLocked = true;
  });
}

const adjustLine = (line: WorkLine, kind: AdjustmentKind, label: string, amountCents: number) =>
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

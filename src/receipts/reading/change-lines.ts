/** What the rows between products do to them: measures, discounts, promotions, deposits and voids. */
import { allocate } from '@/money/split';
import type { Modifier } from './classify-row';
import type { Multibuy } from './row-measures';
import {
  adjustLine,
  currentCents,
  isLive,
  isProduct,
  leadingDigitCents,
  matchCount,
  nameTokens,
  sharesToken,
  sumOf,
  type WorkLine,
} from './work-lines';

/** The product that a row is about: the one that it names, else the latest. */
export function targetOf(lines: readonly WorkLine[], row: Modifier): WorkLine | undefined {
  if (row.adjustment !== 'void') return findByDescriptor(lines, row.descriptor) ?? lines.findLast(isProduct);
  return (
    voidTargetByName(lines, row.descriptor, Math.abs(row.cents ?? 0)) ??
    lines.findLast((line) => isProduct(line) && isLive(line))
  );
}

/** The product that a descriptor fits best. */
function findByDescriptor(lines: readonly WorkLine[], descriptor: string): WorkLine | undefined {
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
export function changeLine(lines: readonly WorkLine[], target: WorkLine, row: Modifier): string | null {
  const size = Math.abs(row.cents ?? 0);
  const adjust = (cents: number) => adjustLine(target, row.adjustment, row.label, cents);
  switch (row.adjustment) {
    case 'weight':
    case 'quantity':
      if (row.multibuy && isOfferFor(lines, target, row, row.multibuy))
        return applyMultibuy(lines, target, row, row.multibuy);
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

/** "2 for $6.00 6.00" tells what a product costs, unless that has another price already. */
function isOfferFor(
  lines: readonly WorkLine[],
  target: WorkLine,
  row: Modifier,
  { count }: Multibuy,
): boolean {
  const isOne = target.quantity === count;
  const group = isOne ? [target] : multibuyGroup(lines, target, '', count);
  const isAtPrice = (line: WorkLine) => [row.cents, row.unitCents].includes(currentCents(line));
  return (isOne || group.length === count) && !group.some(isAtPrice);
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
  { count, cents: groupCents }: Multibuy,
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

/** Mends what text recognition does to the lines of a receipt, where they fit its total afterwards. */
import type { Row } from './join-rows';
import { AUTO_ROUND_CENTS } from './read-bill';
import { agree, type PrintedAmounts, resolveTotal } from './resolve-total';
import { MAX_TOTAL_CENTS, trailingAmount } from './row-text';
import { subsetsBySize } from './subsets';
import {
  currentCents,
  isLive,
  isProduct,
  leadingDigitCents,
  nameTokens,
  sharesToken,
  sumOf,
  type WorkLine,
  workLine,
} from './work-lines';

/** What is rounded away where a receipt doesn't speak of rounding. */
const SILENT_ROUND_CENTS = 2;
/** Every one of them doubles the ways to repair a receipt. */
const MAX_SUSPECTS = 10;

/** "TOTAL $121.54" read as "TOTAL 9121.54": cut where another total or payment has its sign, and says how much it was. */
export function withoutMisreadSigns(rows: readonly Row[]): readonly Row[] {
  const sums = rows.flatMap(({ text, read }) => {
    if (read.kind !== 'subtotal' && read.kind !== 'total' && read.kind !== 'tender') return [];
    return [{ text, read, signed: trailingAmount(text, MAX_TOTAL_CENTS)?.signed }];
  });
  return rows.map((row) => {
    const sum = sums.find(({ read, signed }) => read === row.read && !signed);
    const cents = sum && sum.read.cents - (leadingDigitCents(sum.read.cents) ?? 0);
    const isMisread = cents && sums.some(({ read, signed }) => signed && read.cents === cents);
    return isMisread ? { ...row, read: { ...sum.read, cents } } : row;
  });
}

/**
 * Where the word before a total was misread, the total looks like one more product, and so may the payments below it:
 * drops what costs as much as all lines above it, or as the whole bill, unless another total is printed.
 */
export function withoutMisreadTotal(printedLines: WorkLine[], printed: PrintedAmounts): WorkLine[] {
  const { totals, tenders, due, all } = printed;
  // Where no sum could be read, one in the middle is a subtotal.
  const isSubtotal = (line: WorkLine, index: number) =>
    all.length === 0 &&
    index > 2 &&
    index < printedLines.length - 1 &&
    currentCents(line) === sumOf(printedLines.slice(0, index));
  const lines = printedLines.filter((line, index) => !isSubtotal(line, index));
  const paidCents = tenders.reduce((sum, cents) => sum + cents, 0);
  const at = lines.findIndex((line, index) => {
    const cents = currentCents(line);
    const centsAbove = sumOf(lines.slice(0, index));
    const isSum = index >= 2 && cents === centsAbove;
    const isBill = cents >= centsAbove && all.includes(cents);
    return (
      centsAbove > 0 &&
      (isSum || isBill) &&
      lines.slice(index).every((below) => isProduct(below) && currentCents(below) === cents) &&
      // With a gift card and another, each paid less.
      ([...totals, ...due].every((total) => agree(total, cents)) || agree(paidCents, cents))
    );
  });
  const misread = lines[at];
  if (!misread) return printedLines;
  totals.push(currentCents(misread));
  return lines.slice(0, at);
}

/**
 * Text recognition reads "$" as a digit: "$12.50" becomes "812.50". Where most amounts have a sign, those without one
 * are suspects, and the fewest of them are cut that make the lines fit the total.
 */
export function repairLeadingDigits(lines: readonly WorkLine[], printed: PrintedAmounts): void {
  const suspects = lines
    .flatMap((line) => {
      const excess = leadingDigitCents(line.baseCents);
      const isMeasured =
        line.unitCents !== null ||
        line.adjustments.some(({ kind }) => kind === 'weight' || kind === 'quantity');
      return line.voided || line.signed || isMeasured || excess === null ? [] : [{ line, excess }];
    })
    .slice(0, MAX_SUSPECTS);
  const priced = lines.filter(({ baseCents }) => baseCents > 0);
  const signedCount = priced.filter(({ signed }) => signed).length;
  if (suspects.length === 0 || signedCount <= priced.length - signedCount) return;

  const itemsCents = sumOf(lines);
  const fitting = subsetsBySize(suspects).find((subset) => {
    const excess = subset.reduce((total, suspect) => total + suspect.excess, 0);
    return resolveTotal(itemsCents - excess, lines.length, printed) !== null;
  });
  for (const { line, excess } of fitting ?? suspects) {
    line.baseCents -= excess;
    line.signed = true;
  }
}

/** Drops rows that were read twice, when the lines fit the total without them. */
export function withoutDuplicates(lines: readonly WorkLine[], total: number): WorkLine[] {
  const itemsCents = sumOf(lines);
  const twice = new Set<WorkLine>();
  if (itemsCents > total && !agree(itemsCents, total)) {
    lines.forEach((line, index) => {
      if (twice.has(line)) return;
      const tokens = nameTokens(line.name);
      const again = lines
        .slice(index + 1)
        .find(
          (other) =>
            !twice.has(other) &&
            currentCents(other) === currentCents(line) &&
            sharesToken(tokens, other.name),
        );
      if (again) twice.add(again);
    });
  }
  const kept = lines.filter((line) => !twice.has(line));
  return agree(sumOf(kept), total) ? kept : [...lines];
}

/** Tills may print how cash was rounded below a total that is still the exact one. */
export function roundedAfter(lines: readonly WorkLine[], total: number): number {
  const cents = lines
    .filter(({ line }) => line === 'round_off')
    .reduce((sum, line) => sum + line.baseCents, 0);
  return total + cents === sumOf(lines) ? cents : 0;
}

/** Tills round to five cents: a missing cent or two becomes a line of its own. */
export function roundOff(lines: WorkLine[], total: number, roundingSeen: boolean): void {
  const difference = total - sumOf(lines);
  const live = lines.filter(isLive);
  const [rounding, ...others] = live.filter(({ line }) => line === 'round_off');
  if (rounding) {
    const isWrongSign = difference !== 0 && difference === -2 * rounding.baseCents;
    if (others.length === 0 && isWrongSign) rounding.baseCents = -rounding.baseCents;
    return;
  }
  const silent = total % 5 === 0 ? SILENT_ROUND_CENTS : 0;
  const limit = roundingSeen ? AUTO_ROUND_CENTS : silent;
  if (difference === 0 || Math.abs(difference) > limit || !live.some(isProduct)) return;
  lines.push(workLine('round_off', 'Round off', difference));
}

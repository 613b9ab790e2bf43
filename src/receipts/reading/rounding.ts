/** Cash is rounded to five cents, and not every till says so. */
import type { Bill } from './bill';
import { isLive, isProduct, sumOf, type WorkLine, workLine } from './work-lines';

/** What a till may round away, and what of it where the receipt doesn't speak of rounding. */
export const AUTO_ROUND_CENTS = 4;
const SILENT_ROUND_CENTS = 2;

/** Tills may print how cash was rounded below a total that is still the exact one. */
export function roundedAfter(lines: readonly WorkLine[], total: number): number {
  const cents = lines
    .filter(({ line }) => line === 'round_off')
    .reduce((sum, line) => sum + line.baseCents, 0);
  return total + cents === sumOf(lines) ? cents : 0;
}

/** A missing cent or two becomes a line of its own. */
export function roundOff({ lines, roundingSeen }: Bill, total: number): void {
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

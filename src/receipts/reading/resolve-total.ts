/** Which printed amount is the total, given what the lines come to. */

import { leadingDigitCents } from './work-lines';

/** Amounts that differ by no more say the same. */
export const MATCH_TOLERANCE_CENTS = 5;

export const agree = (a: number, b: number): boolean => Math.abs(a - b) <= MATCH_TOLERANCE_CENTS;

export type PrintedAmounts = {
  totals: number[];
  tenders: number[];
  /** Those of the tenders that say what was asked for. */
  due: number[];
  /** Subtotals, totals and tenders, in the order of the receipt. */
  all: number[];
  /** Of rows that are no lines: taxes and the like, which may be part of the total. */
  others: number[];
  cashOutCents: number;
};

/** The total that the lines stand for, else the likeliest one; null when none is printed. */
export const totalOf = (itemsCents: number, lineCount: number, printed: PrintedAmounts): number | null =>
  resolveTotal(itemsCents, lineCount, printed) ?? largestTotal(itemsCents, printed);

/** The total that a candidate stands for; null when nothing printed supports it. */
export function resolveTotal(candidate: number, lineCount: number, printed: PrintedAmounts): number | null {
  // "BALANCE 0.00" is no total because nothing could be read above it.
  if (lineCount === 0) return null;
  const { totals, tenders, all, cashOutCents } = printed;
  const spent = [...lessCashOut(totals, cashOutCents), ...lessCashOut(tenders, cashOutCents)];
  // The total itself may stand there as it was before it was rounded.
  const found = spent.find((cents) => cents === candidate) ?? spent.find((cents) => agree(cents, candidate));
  if (found !== undefined) return found;
  if (candidate <= 0) return null;
  return (
    (isConfirmed(candidate, printed) ? null : misreadDigit(candidate, all)) ??
    (lineCount >= 2 && lostLeadingOne(candidate, totals) ? candidate : null)
  );
}

function largestTotal(
  itemsCents: number,
  { totals, tenders, due, cashOutCents }: PrintedAmounts,
): number | null {
  const paid = tenders.reduce((sum, cents) => sum + cents, 0);
  // Guests or cards shared the bill.
  if (totals.length === 0 && tenders.length > 1 && agree(paid, itemsCents)) return paid;
  const amounts = [...totals, ...due];
  if (amounts.length === 0) return null;
  // "Card 543.23" below "Total 43.23" has its dollar sign read as a digit.
  const isMisread = (cents: number) => {
    const rest = cents - (leadingDigitCents(cents) ?? cents);
    return rest > 0 && amounts.includes(rest);
  };
  const largest = Math.max(...amounts.filter((cents) => !isMisread(cents)));
  return largest - cashOutCents > 0 ? largest - cashOutCents : largest;
}

/** A payment and what was shown as the total may contain cash handed out. */
export const lessCashOut = (amounts: readonly number[], cashOutCents: number): number[] => [
  ...amounts,
  ...(cashOutCents > 0 ? amounts.map((cents) => cents - cashOutCents).filter((cents) => cents > 0) : []),
];

/** Whether a total was paid as printed, or is the candidate and an amount that was added to it. */
const isConfirmed = (candidate: number, { totals, tenders, others, cashOutCents }: PrintedAmounts): boolean =>
  totals.some(
    (total) => lessCashOut(tenders, cashOutCents).includes(total) || others.includes(total - candidate),
  );

/** Where printed amounts differ in a single digit, one of them was misread there; the lines tell which digit it is. */
function misreadDigit(candidate: number, printed: readonly number[]): number | null {
  const amounts = [...new Set(printed.filter((cents) => cents > 0))].map(String);
  const width = Math.max(...amounts.map(({ length }) => length));
  if (amounts.length < 2 || String(candidate).length > width) return null;
  const padded = amounts.map((digits) => digits.padStart(width, '0'));
  const places = [...Array(width).keys()].filter((at) =>
    padded.some((digits) => digits[at] !== padded[0]?.[at]),
  );
  const [place] = places;
  if (place === undefined || places.length !== 1) return null;
  const digit = String(candidate).padStart(width, '0')[place];
  if (!padded.some((digits) => digits[place] === digit)) return null;
  const mended = padded.map((digits) => Number(digits.slice(0, place) + digit + digits.slice(place + 1)));
  return mended.find((cents) => agree(cents, candidate)) ?? null;
}

/** "15.50" printed at the edge of the paper reads "5.50". */
const lostLeadingOne = (candidate: number, totals: readonly number[]): boolean =>
  totals.some((cents) => cents > 0 && candidate - cents === 10 ** String(cents).length);

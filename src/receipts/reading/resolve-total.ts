/** Which printed amount is the total, given what the lines come to. */

import { agree, type Bill, centsOf, type Sum } from './bill';
import { roundedAfter } from './rounding';
import { leadingDigitCents, sumOf } from './work-lines';

/** The total that the lines stand for, else the likeliest one; null when none is printed. */
export function totalOf(bill: Bill): number | null {
  const total = askedTwice(bill) ?? resolveTotal(sumOf(bill.lines), bill) ?? largestTotal(bill);
  // Cash may be rounded without a word.
  const paid = centsOf(bill, 'payment').at(-1);
  if (total && paid && agree(total, paid)) return paid;
  return total && total + roundedAfter(bill.lines, total);
}

/**
 * "Total charges 426.75", "GST" and "Total new charges 469.43": where the amount between them couldn't be read, the lines
 * only come to the smaller one. What stands there twice, at last too, is asked for all the same.
 */
function askedTwice(bill: Bill): number | null {
  const [last = 0, ...above] = centsOf(bill, 'total', 'due', 'payment').reverse();
  const isLargest = [sumOf(bill.lines), ...above].every((cents) => cents <= last);
  return isLargest && above.includes(last) && bill.cashOutCents === 0 ? last : null;
}

/** The total that a candidate stands for; null when nothing printed supports it. */
export function resolveTotal(candidate: number, bill: Bill): number | null {
  // "BALANCE 0.00" is no total because nothing could be read above it.
  if (bill.lines.length === 0) return null;
  const spent = [...spentOf(bill, 'total'), ...spentOf(bill, 'due', 'payment')];
  // The total itself may stand there as it was before it was rounded.
  const found = spent.find((cents) => cents === candidate) ?? spent.find((cents) => agree(cents, candidate));
  if (found !== undefined) return found;
  if (candidate <= 0) return null;
  return (
    (isConfirmed(candidate, bill) ? null : misreadDigit(candidate, bill)) ??
    (bill.lines.length >= 2 && lostLeadingOne(candidate, centsOf(bill, 'total')) ? candidate : null)
  );
}

function largestTotal(bill: Bill): number | null {
  const payments = centsOf(bill, 'due', 'payment');
  const paid = payments.reduce((sum, cents) => sum + cents, 0);
  const amounts = centsOf(bill, 'total', 'due');
  // Guests or cards shared the bill.
  if (!centsOf(bill, 'total').length && payments.length > 1 && agree(paid, sumOf(bill.lines))) return paid;
  if (amounts.length === 0) return null;
  // "Card 543.23" below "Total 43.23" has its dollar sign read as a digit.
  const isMisread = (cents: number) => {
    const rest = cents - (leadingDigitCents(cents) ?? cents);
    return rest > 0 && amounts.includes(rest);
  };
  const largest = Math.max(...amounts.filter((cents) => !isMisread(cents)));
  const spent = largest - bill.cashOutCents;
  return spent > 0 ? spent : largest;
}

/** Sums, and what was spent of them: payments and what was shown as the total may contain cash handed out. */
export function spentOf(bill: Bill, ...kinds: Sum['kind'][]): number[] {
  const amounts = centsOf(bill, ...kinds);
  const spent = amounts.map((cents) => cents - bill.cashOutCents).filter((cents) => cents > 0);
  return bill.cashOutCents > 0 ? [...amounts, ...spent] : amounts;
}

/** Whether a total was paid as printed, or is the candidate and an amount that was added to it. */
const isConfirmed = (candidate: number, bill: Bill): boolean =>
  centsOf(bill, 'total').some(
    (total) => spentOf(bill, 'due', 'payment').includes(total) || bill.others.includes(total - candidate),
  );

/** Where printed amounts differ in a single digit, one of them was misread there; the lines tell which digit it is. */
function misreadDigit(candidate: number, { sums }: Bill): number | null {
  const amounts = [...new Set(sums.map(({ cents }) => cents).filter((cents) => cents > 0))].map(String);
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

/** Mends prices that were misread, where the rest of the receipt tells what they must be. */
import { agree, type Bill, centsOf } from './bill';
import { classifyRow } from './classify-row';
import { editDistance } from './edit-distance';
import { isMeasure, type Row } from './join-rows';
import { hasDate } from './purchase-text';
import { resolveTotal, totalOf } from './resolve-total';
import { LOST_POINT, trailingAmount, withAmount } from './row-text';
import { ADDRESS } from './row-words';
import { subsetsBySize } from './subsets';
import { leadingDigitCents, sumOf } from './work-lines';

// --- In one row ---

/** "5:99", "17.906", "9198", "49.9¢" and "1B.50" stand where a price should, perhaps beside the edge of the paper. */
const LIKE_PRICE = /^(.*)\s[$£]?([\d§][\w.,:;°¢€§%]{2,})(?:\s+\S{1,4})?\W*$/;

type IsSlip = (printed: string, price: string) => boolean;

/** The rows with the one mended that then explains the total; as they are when it may be any of some. */
export function withMisreadRow(rows: readonly Row[], suspects: readonly Row[], bill: Bill): readonly Row[] {
  const total = totalOf(bill);
  const missing = (total ?? 0) - sumOf(bill.lines);
  const subtotal = bill.sums.findLast(({ kind }) => kind === 'subtotal');
  const rightUpTo = subtotal?.isExplained ? rows.findLastIndex(({ read }) => read.kind === 'subtotal') : -1;
  // The total may be the misread one, unless it stands there twice.
  const isSure = bill.sums.filter(({ cents }) => cents === total).length > 1;
  const isSlipOfPrice = rightUpTo >= 0 ? isSlip : isSure ? isUsualSlip : () => false;
  const mended = suspects.flatMap((row) => {
    if (row.given || rows.indexOf(row) <= rightUpTo) return [];
    // A subtotal whose word was misread is no line at all.
    const isSum =
      row.read.kind === 'item' && row.read.cents === -missing && centsOf(bill, 'total').length > 0;
    const text = isSum ? '' : withPrice(row, missing, isSlipOfPrice);
    return text === null ? [] : [{ row, text }];
  });
  const [only] = mended;
  if (!only || mended.length > 1 || ADDRESS.test(only.row.text)) return rows;
  const { text } = only;
  return rows.map((row) => (row === only.row ? { ...row, text, read: classifyRow(text) } : row));
}

/** The row's text with the price that it must have; null when that can't have been misread so. */
function withPrice({ text, read }: Row, missing: number, isSlipOfPrice: IsSlip): string | null {
  const amount = trailingAmount(text);
  const [, name = '', misread = ''] = LIKE_PRICE.exec(text.replace(LOST_POINT, '.')) ?? [];
  const cents = (amount?.cents ?? 0) + missing;
  // What costs something is never taken off.
  if (!(amount || misread) || cents * (amount?.cents ?? 1) <= 0) return null;
  const mended = withAmount(text, amount?.length ?? text.length - name.length, cents);
  if (countsTo(mended, cents)) return mended;
  const price = String(cents);
  if (amount) return isSlipOfPrice(String(amount.cents), price) ? mended : null;
  return read.kind === 'bare' && !hasDate(text) && isSlip(misread.replace(/[.,:;°]/g, ''), price)
    ? mended
    : null;
}

/** "3 x LATTE 4.50 18.50" and "3 @ 4.50 1B.50" say themselves that it was 13.50. */
function countsTo(text: string, cents: number): boolean {
  const read = classifyRow(text);
  if (read.kind !== 'item' && !isMeasure(read)) return false;
  const counted = read.kind === 'item' ? (read.quantity ?? 0) * (read.unitCents ?? 0) : read.impliedCents;
  return !!counted && agree(counted, cents);
}

/** One digit is wrong or too many. */
const isSlip: IsSlip = (printed, price) =>
  !/[a-z]/i.test(printed) && printed.length >= price.length && editDistance(printed, price) <= 1;

/** A zero with a stroke looks like other round digits, and a thin digit may be read twice. */
const isUsualSlip: IsSlip = (printed, price) =>
  [...printed].some((digit, at) => {
    const [before, after] = [printed.slice(0, at), printed.slice(at + 1)];
    return (
      (/[689]/.test(digit) && `${before}0${after}` === price) ||
      (/[147]/.test(digit) && before !== '' && before + after === price)
    );
  });

// --- In many: "$12.50" becomes "812.50" ---

/** Every one of them doubles the ways to repair a receipt. */
const MAX_SUSPECTS = 10;

/** Where most amounts have a sign, the fewest of the others lose their first digit that make the lines fit the total. */
export function repairLeadingDigits(bill: Bill): void {
  const { lines } = bill;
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
    return resolveTotal(itemsCents - excess, bill) !== null;
  });
  for (const { line, excess } of fitting ?? suspects) {
    line.baseCents -= excess;
    line.signed = true;
  }
}

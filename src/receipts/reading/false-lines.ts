/** Drops what looks like a line of the bill and is none: sums, payments and rows that were read twice. */
import { addSum, agree, type Bill, centsOf, explainedTotal, type Sum } from './bill';
import { shopNameIn } from './letterhead';
import {
  currentCents,
  isProduct,
  nameTokens,
  savingsOf,
  sharesToken,
  sumOf,
  type WorkLine,
} from './work-lines';

/**
 * Lines that come to more than a sum below them may say some of it twice: all of it first of all, in large digits, or what
 * the lines above come to, as "FOOD 82.00" and "DRINKS 43.00" do above "SERVICE 12.50" and "TOTAL 137.50".
 */
export function dropRepeatedSums(bill: Bill, cents: number): void {
  const { lines } = bill;
  const excess = sumOf(lines) - cents;
  // "SAVINGS -2.70" below a subtotal may tell once more what was taken off above.
  const [above, last] = [lines.slice(0, -1), lines.at(-1)];
  const takenOff = savingsOf(above) - sumOf(above.filter(isDiscount));
  if (last && isDiscount(last) && currentCents(last) === excess && takenOff === -excess) lines.pop();
  const from = lines.findIndex((_, index) => sumOf(lines.slice(0, index)) === excess);
  if (excess <= 0 || from < 0) return;
  const name = shopNameIn(lines[0]?.name ?? '');
  // Of two, the second may be a total whose word was misread.
  if (from === 1 && excess === cents && (lines.length > 2 || !bill.heading || !name)) {
    lines.shift();
    bill.heading ??= name;
    return;
  }
  const count =
    lines.slice(from).findIndex((_, at) => sumOf(lines.slice(from, from + at + 1)) === excess) + 1;
  if (count > 1 || from + count < lines.length) lines.splice(from, count);
}

const isDiscount = ({ line }: WorkLine): boolean => line === 'bill_discount';

/**
 * Below a total, gift cards, change, taxes by rate and the card's slip may look like products. They are lines only where
 * another total or payment counts them, or where nothing stands above it.
 */
export function dropRowsBelow(bill: Bill): void {
  const { lines, sums } = bill;
  const cents = sumOf(lines);
  if (centsOf(bill, 'total', 'due', 'payment').some((amount) => agree(amount, cents))) return;
  const explained = explainedTotal(bill);
  // A larger one belongs to a bill in parts, some of which can't be read.
  const isLarger = (sum: Sum) => sum.kind === 'total' && (!explained || sum.cents > explained.cents);
  const last = sums.filter(isLarger).sort((a, b) => b.cents - a.cents)[0] ?? explained;
  const count = last?.lineCount ?? 0;
  if (lines.slice(0, count).some(isProduct))
    bill.lines = lines.filter((line, at) => at < count || !isProduct(line));
}

/**
 * Where the word before a total was misread, the total looks like one more product, and so may the payments below it:
 * drops what costs as much as all lines above it, or as the whole bill, unless another total is printed.
 */
export function dropMisreadTotal(bill: Bill): void {
  const printed = bill.sums.map(({ cents }) => cents);
  const totals = centsOf(bill, 'total', 'due');
  const paid = centsOf(bill, 'due', 'payment').reduce((sum, cents) => sum + cents, 0);
  // Where no sum could be read, one in the middle is a subtotal.
  const end = printed.length === 0 ? bill.lines.length - 1 : 0;
  const lines = bill.lines.filter(
    (line, index) => index < 3 || index >= end || currentCents(line) !== sumOf(bill.lines.slice(0, index)),
  );
  const at = lines.findIndex((line, index) => {
    const cents = currentCents(line);
    const above = sumOf(lines.slice(0, index));
    const isSum = (index >= 2 && cents === above) || (cents >= above && printed.includes(cents));
    const isLast = lines
      .slice(index)
      .every((below) => isRounding(below) || (isProduct(below) && currentCents(below) === cents));
    // With a gift card and another, each paid less.
    const isOnly = totals.every((total) => agree(total, cents)) || agree(paid, cents);
    return above > 0 && isSum && isLast && isOnly;
  });
  const [misread] = lines.slice(at);
  if (at < 0 || !misread) return;
  bill.lines = lines.filter((line, index) => index < at || isRounding(line));
  addSum(bill, 'total', currentCents(misread));
}

const isRounding = ({ line }: WorkLine): boolean => line === 'round_off';

/** Drops rows that were read twice, when the lines fit the total without them. */
export function dropDuplicates(bill: Bill, total: number): void {
  const single: WorkLine[] = [];
  const kept = bill.lines.filter((line) => {
    const twin = single.findIndex(
      (other) => currentCents(other) === currentCents(line) && sharesToken(nameTokens(other.name), line.name),
    );
    if (twin < 0) single.push(line);
    else single.splice(twin, 1);
    return twin < 0;
  });
  if (!agree(sumOf(bill.lines), total) && agree(sumOf(kept), total)) bill.lines = kept;
}

/** Mends the one price that was misread, where the total and the other lines tell what it was. */
import { toDollars } from '@/money/money';
import { classifyRow } from './classify-row';
import { editDistance } from './edit-distance';
import { isMeasure, type Row } from './join-rows';
import { type Bill, readBill } from './read-bill';
import { agree, totalOf } from './resolve-total';
import { trailingAmount } from './row-text';
import { sumOf } from './work-lines';

/** "5:99", "17.906", "9198" and "49.9¢" stand where a price should. */
const DIGITS_AT_END = /\s[$£]?([\d§][\d.,:;°¢€§%]{2,})(?:\s[A-Z])?\W*$/;
/** "SIX BOTTLES 10% 15.60" and "CLUB =5.00" */
const LIKE_DISCOUNT = /\d\s*%|\boff\b|[=~]\s*\$?[\d.,]+\W*$/i;
/** What text recognition makes of a 0, above all of one with a slash. */
const LIKE_ZERO = /[689]/;

/** The rows with that price as it must be, when exactly one of `suspects` can be the wrong one. */
export function withMisreadPrice(rows: readonly Row[], suspects: readonly Row[], bill: Bill): readonly Row[] {
  const total = totalOf(sumOf(bill.lines), bill.lines.length, bill);
  const missing = total === null ? 0 : total - sumOf(bill.lines);
  if (agree(missing, 0)) return rows;
  // The total may be the misread one, unless it stands there twice.
  const isSure = bill.all.filter((cents) => cents === total).length > 1;
  const subtotal = rows.findLastIndex(({ read }) => read.kind === 'subtotal');
  const isAboveRight = sumOf(readBill(rows.slice(0, Math.max(subtotal, 0))).lines) === bill.subtotalCents;
  const mended = suspects.flatMap((row) => {
    const isOnlyChange = isAboveRight && rows.indexOf(row) > subtotal;
    const text = row.given
      ? null
      : (withCountedPrice(row, missing) ?? withPrice(row, missing, isSure, isOnlyChange));
    return text ? [{ row, text }] : [];
  });
  const [only] = mended;
  if (!only || mended.length > 1) return rows;
  const { text } = only;
  return rows.map((row) => (row === only.row ? { ...row, text, read: classifyRow(text) } : row));
}

/** "3 x LATTE 4.50 18.50" and "3 @ 4.50 1B.50" say themselves that it was 13.50. */
function withCountedPrice({ text }: Row, missing: number): string | null {
  const amount = trailingAmount(text);
  const length = amount?.length ?? /\s\S+\s*$/.exec(text)?.[0].length ?? 0;
  const cents = (amount?.cents ?? 0) + missing;
  const mended = priced(text, length, cents);
  const read = classifyRow(mended);
  if (cents <= 0 || !(read.kind === 'item' || isMeasure(read))) return null;
  const { quantity, unitCents } = read;
  const counted = read.kind === 'item' ? quantity && unitCents && quantity * unitCents : read.impliedCents;
  return counted && agree(counted, cents) ? mended : null;
}

function withPrice(
  { text, read: { kind } }: Row,
  missing: number,
  isSure: boolean,
  isOnlyChange: boolean,
): string | null {
  const amount = trailingAmount(text);
  if (amount) {
    const cents = amount.cents + missing;
    // Between a subtotal that is right and the total.
    if (isOnlyChange && isAlike(String(amount.cents), String(cents)))
      return priced(text, amount.length, cents);
    const isPrice = isSure && (kind === 'item' || kind === 'line');
    const [digits, price] = [String(amount.cents), String(cents)];
    const hasLostMinus = cents === -amount.cents && LIKE_DISCOUNT.test(text);
    return isPrice && (hasLostMinus || hasThinOne(digits, price) || isMisreadZero(digits, price))
      ? priced(text, amount.length, cents)
      : null;
  }
  const [all = '', digits = ''] = DIGITS_AT_END.exec(text) ?? [];
  if (kind !== 'bare' || !all) return null;
  const [read, price] = [digits.replace(/[.,:;°]/g, ''), String(missing)];
  // Without a point it may be any number.
  const hasPoint = /[.,:;°]/.test(digits);
  return (hasPoint && isAlike(read, price)) || read === price || hasOneMore(read, price)
    ? priced(text, all.length, missing)
    : null;
}

const isAlike = (read: string, price: string): boolean =>
  read.length === price.length && editDistance(read, price) <= 1;

const priced = (text: string, length: number, cents: number): string =>
  `${text.slice(0, -length)} ${toDollars(cents).toFixed(2)}`;

/** The point, or a sign behind the price, may have been read as one digit more. */
const hasOneMore = (read: string, price: string): boolean =>
  [...read].some((_, at) => at > 0 && read.slice(0, at) + read.slice(at + 1) === price);

/** A thin stroke was read twice: "117.95" for 11.95, "517.20" for 51.20. */
const hasThinOne = (read: string, price: string): boolean =>
  [...read].some(
    (digit, at) => /[147]/.test(digit) && at > 0 && `${read.slice(0, at)}${read.slice(at + 1)}` === price,
  );

/** All digits are the same but for one 0. */
const isMisreadZero = (read: string, price: string): boolean =>
  [...read].some(
    (digit, at) => LIKE_ZERO.test(digit) && `${read.slice(0, at)}0${read.slice(at + 1)}` === price,
  );

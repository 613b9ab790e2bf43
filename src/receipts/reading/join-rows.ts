/** Puts rows together that say something only with the row above or below them. */
import { classifyRow, type Item, type Modifier, type RowClass } from './classify-row';
import { agree } from './resolve-total';
import { isOtherMeasure, type RowMeasure } from './row-measures';
import { cleanName, MAX_ROUND_OFF_CENTS, money, trailingAmount, wordsOf } from './row-text';
import { namesSomething, PRICE_REDUCED, PRODUCT_DETAIL, REFUND } from './row-words';
import { nameTokens, sharesToken } from './work-lines';

export type Row = {
  text: string;
  read: RowClass;
  /** What it is was known from elsewhere, and not by its words. */
  given?: boolean;
  /** Known from elsewhere; the row's own comes first. */
  measure?: RowMeasure;
};

type MeasureRow = Modifier & { adjustment: 'weight' | 'quantity' };

export function joinRows(printed: readonly Row[]): Row[] {
  // They stand between a name and its price, and say nothing of either.
  const isBetween = (text: string) => PRICE_REDUCED.test(text) || PRODUCT_DETAIL.test(text);
  const rows = printed.filter(({ text, read }) => read.kind !== 'skip' || !isBetween(text));
  const rounding = roundingAmounts(rows);
  return rows.flatMap((row, index) => {
    const roundOff = rounding.get(index);
    if (roundOff) return [{ ...row, read: roundOff }];
    // Said together with the row below or above.
    if (measureForBelow(rows, index) || creditWithBelow(rows, index - 1)) return [];
    if (explainsPriceAbove(rows, index)) return [];
    const credit = creditWithBelow(rows, index);
    if (credit) return [credit];
    const name = nameOfPriceBelow(rows, index);
    if (name !== null) return [{ ...row, read: { kind: 'bare', name } }];
    const measure = measureForBelow(rows, index - 1);
    const read =
      measure && row.read.kind === 'item' ? { ...row.read, ...measure } : priceOfNameAbove(rows, index);
    return [read ? { ...row, read } : row];
  });
}

export const isMeasure = (read?: RowClass): read is MeasureRow =>
  read?.kind === 'modifier' && (read.adjustment === 'weight' || read.adjustment === 'quantity');

/** The name of a product whose price stands below it. */
function nameOfPriceBelow(rows: readonly Row[], index: number): string | null {
  const { text, read } = rows[index] ?? {};
  if (!text || !read) return null;
  if (read.kind === 'bare') return read.name;
  // "REDUCED FAT MILK" above "QTY 2 @ $3.10 EACH 6.20" and "SPECIAL UNLEADED" above "41.2 L 71.23" are no discounts.
  const below = rows[index + 1]?.read;
  const isPriced = isMeasure(below)
    ? below.cents !== null && agree(below.cents, below.impliedCents ?? 0)
    : below?.kind === 'item' && isOtherMeasure(below.name);
  const name = cleanName(text);
  const isVoid = read.kind === 'modifier' && read.adjustment === 'void' && !REFUND.test(name);
  const isAside = (read.kind === 'skip' || read.kind === 'modifier') && !isVoid;
  return isPriced && isAside && !trailingAmount(text) && namesSomething(name) ? name : null;
}

/** "BANANAS" above "0.752 kg @ $3.90/kg 2.93", and other prices that stand below their name. */
function priceOfNameAbove(rows: readonly Row[], index: number): Item | null {
  const { text, read } = rows[index] as Row;
  const name = nameOfPriceBelow(rows, index - 1);
  if (name === null) return null;
  if (isMeasure(read)) {
    const { quantity, unitCents, unit } = read;
    const cents = extendedCents(read);
    return cents === null ? null : { kind: 'item', name, cents, quantity, unitCents, unit, signed: true };
  }
  // "UNLEADED 91" stands above "42.31 L @ 189.9 c/L 80.35", and "COTTON NAVY" above "2.5 m @ $12.00/m 30.00".
  if (read.kind === 'item') return isOtherMeasure(read.name) ? { ...read, name } : null;
  const amount = read.kind === 'skip' && CODE_WITH_PRICE.test(text) ? trailingAmount(text) : null;
  if (!amount || amount.cents <= 0) return null;
  const { cents, signed } = amount;
  return { kind: 'item', name, cents, quantity: null, unitCents: null, unit: null, signed };
}

/** "COTTON NAVY 30.00" above "2.5 m @ $12.00" */
function explainsPriceAbove(rows: readonly Row[], index: number): boolean {
  const [above, read] = [rows[index - 1]?.read, rows[index]?.read];
  if (above?.kind !== 'item' || read?.kind !== 'item' || !isOtherMeasure(read.name)) return false;
  return agree(above.cents, Number.parseFloat(read.name.replace(',', '.')) * read.cents);
}

/** Some shops print a product's price beside its code. */
const CODE_WITH_PRICE = /^\d{5,14}\s+[$\d]/;

/** What a row of measures says that its product costs in all. */
function extendedCents({ cents, unitCents, impliedCents }: Modifier): number | null {
  const printed = cents !== null && cents > 0 ? cents : null;
  if (printed !== null && printed !== unitCents) return printed;
  return impliedCents !== null && impliedCents > 0 ? impliedCents : printed;
}

/** Some tills print "3 x 2.50" above its product: then it fits the price below and not the one above. */
function measureForBelow(rows: readonly Row[], index: number): RowMeasure | null {
  const read = rows[index]?.read;
  const below = rows[index + 1]?.read;
  if (!isMeasure(read) || below?.kind !== 'item' || below.cents !== read.impliedCents) return null;
  const before = rows.slice(0, index).map((row) => row.read);
  const product = before.findLast((other) => other.kind === 'item');
  // The first name of all is the shop's.
  const isShop = !product && before.findIndex(({ kind }) => kind === 'bare') === index - 1;
  const isNamed = before.at(-1)?.kind === 'bare' && !isShop;
  if (isNamed || (product?.cents === read.impliedCents && product.quantity === null)) return null;
  const { quantity, unitCents, unit } = read;
  return { quantity, unitCents, unit };
}

/** "VOID" or "** RETURN **" with what is taken back on the next row. */
function creditWithBelow(rows: readonly Row[], index: number): Row | null {
  const row = rows[index];
  const next = rows[index + 1];
  if (!next || row?.read.kind !== 'modifier' || row.read.adjustment !== 'void') return null;
  if (row.read.cents !== null || row.read.descriptor) return null;
  const isCredit = next.read.kind === 'modifier' && next.read.adjustment === 'discount' && next.read.negative;
  const isRepeated =
    next.read.kind === 'item' &&
    rows
      .slice(0, index)
      .some(({ read }) => 'name' in read && sharesToken(nameTokens(read.name), wordsOf(next.text)));
  if (!isCredit && !isRepeated) return null;
  const text = `${wordsOf(row.text)} ${next.text}`;
  return { text, read: classifyRow(text) };
}

/** A row with nothing but an amount. */
const LONE_AMOUNT = /^([-−])?\s*\$?\s*(\d{1,4}[.,]\d{2})\s*(-)?$/;

/** For each label of a rounding without an amount: the amount on a row beside it. */
function roundingAmounts(rows: readonly Row[]): Map<number, RowClass> {
  const claimed = new Map<number, RowClass>();
  rows.forEach(({ read }, index) => {
    if (read.kind !== 'rounding-label') return;
    for (const at of [index + 1, index - 1, index + 2, index - 2]) {
      const [, minusBefore, digits = '', minusAfter] = LONE_AMOUNT.exec(rows[at]?.text ?? '') ?? [];
      const size = money(digits);
      if (claimed.has(at) || !(size >= 1 && size <= MAX_ROUND_OFF_CENTS)) continue;
      const cents = minusBefore || minusAfter ? -size : size;
      claimed.set(at, { kind: 'line', line: 'round_off', name: 'Round off', cents, signed: true });
      return;
    }
  });
  return claimed;
}

/** Puts rows together that say something only with the row above or below them. */
import { agree } from './bill';
import { classifyRow, type Item, type Modifier, modifier, type RowClass } from './classify-row';
import { isPeriod } from './purchase-text';
import { countAlone, isOtherMeasure, type RowMeasure } from './row-measures';
import { cleanName, MAX_ROUND_OFF_CENTS, money, trailingAmount, wordsOf } from './row-text';
import { namesSomething, PRICE_REDUCED, PRODUCT_DETAIL } from './row-words';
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

export const isMeasure = (read?: RowClass): read is MeasureRow =>
  read?.kind === 'modifier' && (read.adjustment === 'weight' || read.adjustment === 'quantity');

/** What stands between a name and its price, and says nothing of either. */
export const isBetween = ({ text, read }: Row): boolean =>
  read.kind === 'skip' && (PRICE_REDUCED.test(text) || PRODUCT_DETAIL.test(text));

export function joinRows(printed: readonly Row[]): readonly Row[] {
  const rows = withRounding(printed.filter((row) => !isBetween(row)));
  const joins = [eachBelow, measureAbove, creditBelow, nameBelow, priceBelow, measureBelow, sizeBelow];
  return withCountsBelow(joins.reduce(joinPairs, rows));
}

/** Online orders have a count below each product. */
function withCountsBelow(rows: readonly Row[]): readonly Row[] {
  const counts = rows.filter(({ text, read }) => read.kind === 'bare' && countAlone(text) !== null);
  const [count, ...others] = counts;
  if (!count || (others.length === 0 && !isOfOnlyProduct(count, rows))) return rows;
  return rows.map((row) =>
    counts.includes(row)
      ? { ...row, read: modifier('quantity', row.text, null, { quantity: countAlone(row.text) }) }
      : row,
  );
}

/** A single count may be of all products, unless there is one that makes up the whole sum. */
function isOfOnlyProduct(count: Row, rows: readonly Row[]): boolean {
  const above = rows.slice(0, rows.indexOf(count));
  const [cents, ...others] = above.flatMap(({ read }) => (read.kind === 'item' ? read.cents : []));
  const isSum = ({ read }: Row) =>
    (read.kind === 'subtotal' || read.kind === 'total') && read.cents === cents;
  return others.length === 0 && rows.some(isSum);
}

/** What a row and the one below it say together; null when each speaks for itself. */
type Join = (row: Row, below: Row, above: readonly Row[]) => Row[] | null;

function joinPairs(rows: readonly Row[], join: Join): Row[] {
  const joined: Row[] = [];
  let taken: Row | undefined;
  rows.forEach((row, index) => {
    if (row === taken) return;
    const below = rows[index + 1];
    const pair = below ? join(row, below, joined) : null;
    if (pair) taken = below;
    joined.push(...(pair ?? [row]));
  });
  return joined;
}

const PRICE_OF_ONE = /^@?\s*(\$?\d{1,4}[.,]\d{2})\s*(?:each|ea)$/i;

/** "Qty: 2" above "$12.99 each" */
const eachBelow: Join = ({ text }, below) => {
  const [, price] = PRICE_OF_ONE.exec(below.text) ?? [];
  const count = countAlone(text);
  if (!price || count === null) return null;
  const both = `${count} @ ${price}`;
  return [{ text: both, read: classifyRow(both) }];
};

/** Some tills print "3 x 2.50" above its product: then it fits the price below and not the one above. */
const measureAbove: Join = ({ read }, below, above) => {
  if (!isMeasure(read) || below.read.kind !== 'item' || below.read.cents !== read.impliedCents) return null;
  const before = above.map((row) => row.read);
  const product = before.findLast((other) => other.kind === 'item');
  // The first name of all is the shop's.
  const isShop = !product && before.findIndex(({ kind }) => kind === 'bare') === above.length - 1;
  const isNamed = before.at(-1)?.kind === 'bare' && !isShop;
  if (isNamed || (product?.cents === read.impliedCents && product.quantity === null)) return null;
  const { quantity, unitCents, unit } = read;
  return [{ ...below, read: { ...below.read, quantity, unitCents, unit } }];
};

/** "VOID" or "** RETURN **" with what is taken back on the next row. */
const creditBelow: Join = ({ text, read }, below, above) => {
  if (read.kind !== 'modifier' || read.adjustment !== 'void' || read.cents !== null || read.descriptor)
    return null;
  const tokens = nameTokens(wordsOf(below.text));
  const isRepeated = above.some((row) => 'name' in row.read && sharesToken(tokens, row.read.name));
  const isCredit = below.read.kind === 'modifier' && below.read.negative;
  if (!isCredit && !(below.read.kind === 'item' && isRepeated)) return null;
  const both = `${wordsOf(text)} ${below.text}`;
  return [{ text: both, read: classifyRow(both) }];
};

const CODE_WITH_NAME = /^\W?\d{6,14}\s+(?=\D)/;

/** "931644801277 PAINT INT DULUX" above "WASH&WEAR 4L 79.90": where a code begins each product, a name may take two rows. */
const nameBelow: Join = ({ text, read }, { text: textBelow, read: below }) => {
  if (read.kind !== 'bare' || !CODE_WITH_NAME.test(text) || CODE_WITH_NAME.test(textBelow)) return null;
  if (below.kind !== 'bare' && (below.kind !== 'item' || isOtherMeasure(below.name))) return null;
  const name = `${read.name.replace(CODE_WITH_NAME, '')} ${below.name}`;
  return [{ text: textBelow, read: { ...below, name } }];
};

/** "BANANAS" above "0.752 kg @ $3.90/kg 2.93", and other prices that stand below their name. */
const priceBelow: Join = (row, below) => {
  const name = nameAbove(row, below.read);
  const item = name === null ? null : itemOf(name, below);
  return (
    item && [
      { ...row, read: { kind: 'bare', name: item.name } },
      { ...below, read: item },
    ]
  );
};

/** The row below tells the price again: "MINERAL WATER $7.504" above "Qty: 2 @ $3.75". */
const MISREAD_PRICE = /\s\$[\d.,]+$/;

function nameAbove({ text, read }: Row, below: RowClass): string | null {
  if (read.kind === 'bare') return read.name.replace(MISREAD_PRICE, '');
  // "REDUCED FAT MILK" above "QTY 2 @ $3.10 EACH 6.20" and "SPECIAL UNLEADED" above "41.2 L 71.23" are no discounts.
  const isPriced = isMeasure(below)
    ? agree(below.cents ?? 0, below.impliedCents ?? 0)
    : below.kind === 'item' && isOtherMeasure(below.name);
  const name = cleanName(text);
  return isPriced && !trailingAmount(text) && namesSomething(name) ? name : null;
}

/** Some shops print a product's price beside its code or count: "9361016402 EA $8.99". Phone numbers have gaps. */
const NUMBER_WITH_PRICE = /^\d{1,14}\s+(?:ea\s+)?(?!\d{3,4}\s\d)[$\d]/i;

function itemOf(name: string, { text, read }: Row): Item | null {
  if (isMeasure(read)) {
    const { quantity, unitCents, unit } = read;
    const cents = extendedCents(read);
    return cents === null ? null : { kind: 'item', name, cents, quantity, unitCents, unit, signed: true };
  }
  // "UNLEADED 91" stands above "42.31 L @ 189.9 c/L 80.35", "COTTON NAVY" above "2.5 m @ $12.00/m 30.00", and "Water
  // service" above "1 Oct - 31 Dec 18.74".
  if (read.kind === 'item')
    return isOtherMeasure(read.name) || isPeriod(read.name)
      ? { ...read, name, quantity: read.quantity ?? countAlone(read.name) }
      : null;
  const isPrice = NUMBER_WITH_PRICE.test(text) || isPeriod(wordsOf(text));
  const amount = read.kind === 'skip' && isPrice ? trailingAmount(text) : null;
  if (!amount || amount.cents <= 0) return null;
  const { cents, signed } = amount;
  return { kind: 'item', name, cents, quantity: null, unitCents: null, unit: null, signed };
}

/** What a row of measures says that its product costs in all. */
function extendedCents({ cents, unitCents, impliedCents }: Modifier): number | null {
  const printed = cents !== null && cents > 0 ? cents : null;
  if (printed !== null && printed !== unitCents) return printed;
  return impliedCents !== null && impliedCents > 0 ? impliedCents : printed;
}

/** "COTTON NAVY 30.00" above "2.5 m @ $12.00" */
const measureBelow: Join = (row, { read }) =>
  row.read.kind === 'item' &&
  read.kind === 'item' &&
  isOtherMeasure(read.name) &&
  agree(row.read.cents, Number.parseFloat(read.name.replace(',', '.')) * read.cents)
    ? [row]
    : null;

/** A weight, which tells how much it was, is no such size: "0.345kg". */
const SIZE_ALONE = /^\d+\s?(?:kg|g|ml|l|pk|pack)\b(?=\W*$)/i;

/** "BASMATI RICE 24.99" above "5kg" */
const sizeBelow: Join = (row, { text }) => {
  const [size] = SIZE_ALONE.exec(text) ?? [];
  const { read } = row;
  return size && read.kind === 'item' ? [{ ...row, read: { ...read, name: `${read.name} ${size}` } }] : null;
};

/** A row with nothing but an amount. */
const LONE_AMOUNT = /^([-−])?\s*\$?\s*(\d{1,4}[.,]\d{2})\s*(-)?$/;

/** Labels of a rounding may have their amount on a row beside them. */
function withRounding(rows: readonly Row[]): Row[] {
  const joined = [...rows];
  rows.forEach(({ read }, index) => {
    if (read.kind !== 'rounding-label') return;
    for (const at of [index + 1, index - 1, index + 2, index - 2]) {
      const row = joined[at];
      const [, minusBefore, digits = '', minusAfter] = LONE_AMOUNT.exec(row?.text ?? '') ?? [];
      const size = money(digits);
      if (!row || row.read.kind === 'line' || !(size >= 1 && size <= MAX_ROUND_OFF_CENTS)) continue;
      const cents = minusBefore || minusAfter ? -size : size;
      joined[at] = {
        ...row,
        read: { kind: 'line', line: 'round_off', name: 'Round off', cents, signed: true },
      };
      return;
    }
  });
  return joined;
}

/** Restaurants and chemists may print how many of each product there were in a column before or behind the names. */
import { withoutCount } from '../lines/item-name';
import { SHORT_DAY } from './purchase-text';
import { isProduct, type WorkLine } from './work-lines';

/** "Item Qty Price" */
const HEADING = /\b[qo]ty\W+[a-z]/i;
const DATED = new RegExp(`^${SHORT_DAY}\\b`, 'i');

export function withCounts(lines: readonly WorkLine[], texts: readonly string[]): readonly WorkLine[] {
  const isHeaded = texts.some((text) => HEADING.test(text));
  // Without a heading, "PANADOL 24" may be all there is.
  const isBehind = (counts: readonly number[], products: number) =>
    isHeaded ? counts.length > products / 2 : counts.length === products && counts.includes(1);
  // "ADD EGG" has no count, and "7 UP" alone shows no column.
  const isAhead = (counts: readonly number[], products: number) => counts.length > products / 2;
  return withColumn(withColumn(lines, countBehind, isBehind), countAhead, isAhead);
}

type Counted = { name: string; quantity: number };

function withColumn(
  lines: readonly WorkLine[],
  countOf: (line: WorkLine) => Counted | null,
  isColumn: (counts: readonly number[], products: number) => boolean,
): readonly WorkLine[] {
  const products = lines.filter(isProduct);
  const counts = products.flatMap((line) => countOf(line)?.quantity ?? []);
  const areNumbers = counts.length > 2 && counts.every((count, at) => count === at + 1);
  if (counts.length < 2 || areNumbers || !isColumn(counts, products.length)) return lines;
  return lines.map((line) => {
    const counted = isProduct(line) ? countOf(line) : null;
    return counted ? { ...line, ...counted, quantity: line.quantity ?? counted.quantity } : line;
  });
}

/** "GARLIC NAAN 4" */
function countBehind({ name, quantity }: WorkLine): Counted | null {
  const found = quantity === null ? /\s([1-9]\d?)$/.exec(name) : null;
  return found && { name: name.slice(0, found.index), quantity: Number(found[1]) };
}

/** "1 PAD THAI" */
function countAhead({ name }: WorkLine): Counted | null {
  const quantity = Number.parseInt(name, 10);
  const isCount =
    quantity > 0 && quantity < 100 && !DATED.test(name) && withoutCount(name, quantity) !== name;
  return isCount ? { name, quantity } : null;
}

/** Joins rows that are only an amount to the names that they belong to. */

import { agree } from './bill';
import { classifyRow } from './classify-row';
import { isBetween, isMeasure } from './join-rows';
import { isLoneAmount, MAX_ROUND_OFF_CENTS, money } from './row-text';

/** A name and its price may have been read one after the other. */
export function withAmountsBelow(rows: readonly string[]): string[] {
  const joined: string[] = [];
  rows.forEach((row, index) => {
    const above = isLoneAmount(row) && !isLoneAmount(rows[index - 1] ?? '') ? joined.pop() : undefined;
    joined.push(above === undefined ? row : `${above} ${row}`);
  });
  return joined;
}

/** Gives rows that are only an amount to names near them that have none. */
export function pairOrphanAmounts(texts: readonly string[]): string[] {
  const rows = [...texts];
  const join = (label: number, amount: number) => {
    rows[label] = `${rows[label]} ${rows[amount]?.trim()}`;
    rows.splice(amount, 1);
  };
  pairTotals(rows, join);
  // Below the total stand payments, which are nobody's price. Orders may tell it above their products, too.
  const endsPrices = (at: number) =>
    classifyRow(rows[at] ?? '').kind === 'total' &&
    rows.slice(0, at).some((row) => classifyRow(row).kind === 'item');

  for (let index = 0; index < rows.length; index += 1) {
    const text = rows[index] ?? '';
    const kindAt = (offset: number) => classifyRow(rows[index + offset] ?? '').kind;
    if (!isLoneAmount(text)) {
      if (endsPrices(index)) break;
      continue;
    }
    const isRounding =
      orphanCents(text) <= MAX_ROUND_OFF_CENTS &&
      [-2, -1, 1, 2].some((offset) => kindAt(offset) === 'rounding-label');
    // "4 pcs x $4.50" and then "$18.00"
    const textAbove = rows[index - 1] ?? '';
    const above = classifyRow(textAbove);
    const isMeasured = isMeasure(above) && agree(above.impliedCents ?? 0, orphanCents(text));
    // "COTTON SHIRT", "Size M" and then "$49.95"
    const name = isBetween({ text: textAbove, read: above }) ? -2 : -1;
    const nearest = isMeasured ? -1 : [name, 1, 2, -2].find((at) => kindAt(at) === 'bare');
    const offset = isRounding ? undefined : nearest;
    if (offset === undefined) continue;
    join(index + offset, index);
    if (offset < 0 && endsPrices(index + offset)) break;
    // The next row took this one's place.
    index -= 1;
  }
  return rows;
}

/** The total's amount may stand several rows away; it is known by what the items come to. */
function pairTotals(rows: string[], join: (label: number, amount: number) => void): void {
  const itemsCents = rows
    .map(classifyRow)
    .reduce((sum, row) => sum + (row.kind === 'item' || row.kind === 'line' ? row.cents : 0), 0);
  if (itemsCents <= 0) return;
  for (let index = 0; index < rows.length; index += 1) {
    const text = rows[index] ?? '';
    if (!/\btotals?\b/i.test(text) || classifyRow(text).kind !== 'bare') continue;
    const amount = [1, -1, 2, -2, 3, -3, 4, -4]
      .map((offset) => index + offset)
      .find((at) => isLoneAmount(rows[at] ?? '') && agree(orphanCents(rows[at] ?? ''), itemsCents));
    if (amount === undefined) continue;
    join(index, amount);
    if (amount < index) index -= 1;
  }
}

const orphanCents = (text: string): number => money(text.replace(/[^\d.,]/g, ''));

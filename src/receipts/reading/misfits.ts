/**
 * When all prices of a photo are put a row too high or too low, they may still come to the total. The rows tell: a date has
 * a price then, or "EFTPOS" has none.
 */
import { classifyRow } from './classify-row';
import { DATE_LIKE, hasWord, trailingAmount, wordsOf } from './row-text';
import * as words from './row-words';

const ALWAYS_PRICED = [words.TOTAL, words.SUBTOTAL, words.TENDER, words.TENDER_ALONE, words.TAX];

/** How many rows lost their amount, or have one that can't be theirs. */
export function misfits(rows: readonly string[]): number {
  // Above all amounts stand the heads of their columns: "Item  Price  Total".
  const first = rows.findIndex((row) => trailingAmount(row));
  return rows.filter((row, at) =>
    trailingAmount(row) ? hasAmountOfOther(row) : at > first && hasLostAmount(row),
  ).length;
}

function hasAmountOfOther(row: string): boolean {
  const name = wordsOf(row);
  // Rent for the days between two dates has a price.
  return name.split(DATE_LIKE).length === 2 || (classifyRow(row).kind === 'skip' && !hasWord(name));
}

/** "Total (incl. GST $18.92)" tells only its tax. */
const hasLostAmount = (row: string): boolean =>
  !/\d/.test(row.replace(/\(.*\)/, '')) &&
  !words.NOT_PRICED.test(row) &&
  ALWAYS_PRICED.some((pattern) => pattern.test(row));

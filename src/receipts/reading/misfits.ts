/**
 * When all prices of a photo are put a row too high or too low, they may still come to the total. The rows tell: a date has
 * a price then, or "EFTPOS" has none.
 */
import { toCents } from '@/money/money';
import { agree } from './bill';
import { classifyRow } from './classify-row';
import { isMeasure, joinRows } from './join-rows';
import { DATE_LIKE, hasWord, trailingAmount, wordsOf } from './row-text';
import * as words from './row-words';

const ALWAYS_PRICED = [words.TOTAL, words.SUBTOTAL, words.TENDER, words.TENDER_ALONE, words.TAX];

/** How many rows lost their amount, or have one that can't be theirs. `total` is what the receipt then comes to. */
export function misfits(texts: readonly string[], total: number | null): number {
  const rows = joinRows(texts.map((text) => ({ text, read: classifyRow(text) })));
  const shop = rows.findIndex(({ read }) => read.kind === 'bare');
  const first = rows.findIndex(({ read }) => read.kind === 'item');
  const lastTotal = rows.findLastIndex(({ text }) => words.TOTAL.test(text));
  const end = lastTotal < 0 ? rows.findLastIndex(({ text }) => trailingAmount(text)) : lastTotal;

  const isAmountOfOther = (index: number): boolean => {
    const { text = '', read } = rows[index] ?? {};
    const name = wordsOf(text);
    // Rent for the days between two dates has a price.
    if (name.split(DATE_LIKE).length === 2) return true;
    if (read?.kind === 'skip') return !hasWord(name);
    const isShop = index === first && (shop < 0 || shop > first);
    const isTotal = read?.kind === 'item' && index > first && read.cents === toCents(total ?? 0);
    return isShop || isTotal || !fitsMeasure(text);
  };
  const hasLostAmount = (index: number): boolean => {
    const { text = '', read } = rows[index] ?? {};
    const isSum = ALWAYS_PRICED.some((pattern) => pattern.test(text)) && !words.NOT_PRICED.test(text);
    if (isSum && !/\d/.test(text)) return true;
    const below = rows[index + 1]?.read;
    const isProduct = read?.kind === 'bare' && first >= 0 && index > first && index < end;
    return isProduct && !(below?.kind === 'item' && below.name === read.name);
  };
  return rows.filter(({ text }, index) =>
    trailingAmount(text) ? isAmountOfOther(index) : hasLostAmount(index),
  ).length;
}

/** "0.752 kg @ $3.90/kg" comes to 2.93; or the price of one stands last. */
function fitsMeasure(text: string): boolean {
  const read = classifyRow(text);
  if (!isMeasure(read) || read.cents === null) return true;
  const { cents, unitCents, impliedCents } = read;
  return [unitCents, impliedCents].some((other) => other !== null && agree(cents, other));
}

/** Turns the printed rows of a receipt into its lines, and checks them against its total. */
import { toCents, toDollars } from '@/money/money';
import type { Measure } from '../lines/measures';
import type { LineKind, ReceiptParse } from '../records';
import { agree, type Bill, centsOf } from './bill';
import { billLine, classifyRow, type RowClass } from './classify-row';
import { withCounts } from './count-columns';
import { dropDuplicates, dropMisreadTotal } from './false-lines';
import type { Row } from './join-rows';
import { likeliestBill } from './likeliest-bill';
import { resolveMerchant } from './merchant';
import { repairLeadingDigits } from './misread-amounts';
import { extractPurchaseMoment } from './purchase-text';
import { totalOf } from './resolve-total';
import { roundOff } from './rounding';
import { cleanName, trailingAmount } from './row-text';
import { isProduct, nameTokens, parsedItem, savingsOf, sharesToken, sumOf } from './work-lines';

/** `printedCents` is a total known from elsewhere; `kinds` and `measures` are what is known of each row. */
export function normalizeRows(
  texts: readonly string[],
  printedCents?: number | null,
  kinds: readonly (LineKind | null)[] = [],
  measures: readonly Measure[] = [],
): ReceiptParse {
  // `kinds` and `measures` go by the index in `texts`; rows beyond the end of a shorter list
  // simply have no hint.
  const rows = texts.map((text, index) => rowOf(text.trim(), kinds[index], measures[index]));
  const bill = likeliestBill(rows, printedCents ?? null);
  // Comes before whatever sums the lines, so that a surcharge alone on a slip is not held against
  // its total.
  if (!hasProducts(bill)) bill.lines = [];
  dropMisreadTotal(bill);
  // This lowers `baseCents` of the lines in place, so the total and the sums below are taken only
  // afterwards.
  repairLeadingDigits(bill);
  const total = totalOf(bill);
  if (total !== null) {
    dropDuplicates(bill, total);
    roundOff(bill, total);
  }

  const subtotal = centsOf(bill, 'subtotal').at(-1);
  const itemsTotal = toDollars(sumOf(bill.lines));
  // In cents, and positive where the lines add up to too little. Without a total it is 0, so
  // `balanced` is then true although nothing was compared.
  const discrepancy = total === null ? 0 : total - sumOf(bill.lines);
  const balanced = agree(discrepancy, 0);
  const { name, known } = resolveMerchant(texts, bill.heading);
  return {
    merchant: name,
    merchantKnown: known,
    items: withCounts(bill.lines, texts).map(parsedItem),
    total: total === null ? null : toDollars(total),
    subtotal: subtotal === undefined ? null : toDollars(subtotal),
    ...extractPurchaseMoment(texts),
    itemsTotal,
    savings: toDollars(savingsOf(bill.lines)),
    cashOut: bill.cashOutCents > 0 ? toDollars(bill.cashOutCents) : null,
    discrepancy: toDollars(discrepancy),
    balanced,
    warnings:
      total === null || balanced ? bill.warnings : [...bill.warnings, mismatch(itemsTotal, toDollars(total))],
  };
}

/**
 * Takes dollars, not cents: 12.5 and 13 give "12.50" and "13.00".
 */
export const mismatch = (itemsTotal: number, total: number): string =>
  `Items add up to ${itemsTotal.toFixed(2)} but the receipt total says ${total.toFixed(2)}.`;

/** Whether every item of the second list appears in the first. */
export const coversItems = (
  items: readonly { name: string }[],
  others: readonly { name: string }[],
): boolean =>
  others.every(({ name }) => {
    // A name that yields no tokens can't be looked for and counts as found. One item may cover
    // several of the others.
    const tokens = nameTokens(name);
    return tokens.length === 0 || items.some((item) => sharesToken(tokens, item.name));
  });

/**
 * A known kind wins over the wording, but "product" leaves the reading to `classifyRow`. So does a
 * known kind without a usable amount, yet that row stays `given`, which keeps `withMisreadRow`
 * from mending its price.
 */
function rowOf(text: string, kind: LineKind | null = null, measure?: Measure): Row {
  const given = kind !== null && kind !== 'product';
  return {
    text,
    read: (given ? givenLine(text, kind) : null) ?? classifyRow(text),
    given,
    ...(measure && {
      measure: {
        quantity: measure.quantity,
        unitCents: measure.unitPrice === null ? null : toCents(measure.unitPrice),
        unit: measure.unit,
      },
    }),
  };
}

/**
 * Null for an amount of zero as well as for none.
 */
function givenLine(text: string, line: Exclude<LineKind, 'product'>): RowClass | null {
  const amount = trailingAmount(text);
  if (!amount?.cents) return null;
  const name = line === 'round_off' ? 'Round off' : cleanName(text.slice(0, -amount.length)) || 'Adjustment';
  // A discount lowers the bill whether its minus was printed or not: "5.00" and "-5.00" both
  // become -500.
  const cents = line === 'bill_discount' ? -Math.abs(amount.cents) : amount.cents;
  // `cents` stands behind the spread, or the sign as printed would come back.
  return billLine(line, name, { ...amount, cents });
}

/** A card's slip tells a surcharge and a total, but not what was bought. */
const hasProducts = (bill: Bill): boolean =>
  bill.lines.some(isProduct) || centsOf(bill, 'total').every((total) => agree(total, sumOf(bill.lines)));

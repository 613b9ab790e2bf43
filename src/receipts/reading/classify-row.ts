/** What one printed row of a receipt is. */
import type { AdjustmentKind, LineKind } from '../records';
import {
  countIn,
  type Multibuy,
  multibuyIn,
  nameAndMeasure,
  type RowMeasure,
  weightIn,
  withoutMultibuy,
} from './row-measures';
import {
  cleanName,
  DATE_LIKE,
  leadingQuantity,
  MAX_ROUND_OFF_CENTS,
  MAX_TOTAL_CENTS,
  money,
  type RowAmount,
  readQuantity,
  TRAILING_AMOUNT,
  trailingAmount,
} from './row-text';
import * as words from './row-words';

export type Item = RowMeasure & { kind: 'item'; name: string; cents: number; signed: boolean };

/** A row that changes or explains a product's line. */
export type Modifier = RowMeasure & {
  kind: 'modifier';
  adjustment: AdjustmentKind;
  /** The whole row. */
  label: string;
  /** Names the product that it is about. */
  descriptor: string;
  cents: number | null;
  negative: boolean;
  multibuy: Multibuy | null;
  /** What the quantity costs at its unit price. */
  impliedCents: number | null;
};

export type BillLine = {
  kind: 'line';
  line: Exclude<LineKind, 'product'>;
  name: string;
  cents: number;
  signed: boolean;
};

export type RowClass =
  | { kind: 'skip' | 'rounding-label' }
  | BillLine
  | { kind: 'subtotal' | 'total' | 'cashout' | 'tender'; cents: number }
  /** A name without a price. */
  | { kind: 'bare'; name: string }
  | Modifier
  | Item;

const SKIP: RowClass = { kind: 'skip' };
/** "T0TAL" */
const ZERO_IN_WORD = /(?<=[a-z])0(?=[a-z])/gi;
/** Invoices have it beside the business's name. */
const BUSINESS_NUMBER = /\W*\bA\.?B\.?N\b\W*(?:\d\W?){10}\d$/i;
/** "3 × $3.90" and "24.90 × 2" */
const TIMES_SIGN = /(?<=^[$\d.,]+\s*)×(?=\s*[$\d])/;

export function classifyRow(row: string): RowClass {
  const text = row.trim().replace(ZERO_IN_WORD, 'O').replace(BUSINESS_NUMBER, '').replace(TIMES_SIGN, 'x');
  const amount = trailingAmount(text);
  const name = nameBefore(text, amount);
  if (!text || matches(words.ASIDE, text) || (words.PRICE_REDUCED.test(text) && !amount?.negative))
    return SKIP;
  return (
    (amount ? null : largeSum(text)) ??
    billRow(text, name, amount) ??
    measureRow(text, amount) ??
    changeRow(text, name, amount) ??
    (matches([words.NOT_ITEM, words.CHANGE], text) || words.TAX.test(name) ? SKIP : null) ??
    (amount ? pricedRow(text, name, amount) : unpricedRow(text, name))
  );
}

/**
 * The product that a row may be although its words say something else: "WELCOME MAT 20.00", "COLGATE TOTAL 6.50", "MEAL
 * DEAL 12.00", "12/12/2026 ROOM 139.00". Null when nothing but such words stands before its amount.
 */
export function productNamedLikeThat(row: string): Item | BillLine | null {
  const text = row.trim();
  const amount = trailingAmount(text);
  if (!amount?.cents || words.TAX_IN_TOTAL.test(text)) return null;
  const name = nameBefore(text, amount);
  const undated = cleanName(name.replace(new RegExp(DATE_LIKE, 'g'), ' '));
  const rest = [words.NOT_ITEM, words.CHANGE, words.TOTAL, words.AROUND_TOTALS].reduce(
    (left, pattern) => left.replace(new RegExp(pattern, 'gi'), ' '),
    undated,
  );
  if (!words.namesSomething(rest) && !words.TAX.test(name)) return null;
  if (amount.negative) return billLine('bill_discount', name, amount);
  const read = pricedRow(text, undated, amount);
  if (read.kind !== 'item') return null;
  return undated === name ? read : { ...read, name };
}

/** The word of a way to pay, without an amount. */
export function isTenderLabel(row: string): boolean {
  const text = row.trim();
  return text.length <= 20 && matches([words.TENDER, words.TENDER_ALONE], text) && !trailingAmount(text);
}

/** A modifier with nothing but its amount; `more` says the rest. */
export const modifier = (
  adjustment: AdjustmentKind,
  label: string,
  amount: Pick<RowAmount, 'cents' | 'negative'> | null,
  more: Partial<Modifier> = {},
): Modifier => ({
  kind: 'modifier',
  adjustment,
  label,
  descriptor: '',
  cents: amount?.cents ?? null,
  negative: amount?.negative ?? false,
  multibuy: null,
  quantity: null,
  unit: null,
  unitCents: null,
  impliedCents: null,
  ...more,
});

export const billLine = (line: BillLine['line'], name: string, { cents, signed }: RowAmount): BillLine => ({
  kind: 'line',
  line,
  name,
  cents,
  signed,
});

/** Rows about the bill as a whole: discounts, totals, rounding, charges and payments. */
function billRow(text: string, name: string, amount: RowAmount | null): RowClass | null {
  if (amount?.negative && matches([words.BILL_DISCOUNT, words.BILL_CREDIT], name))
    return billLine('bill_discount', name, amount);
  if (amount && words.SUBTOTAL.test(text)) return { kind: 'subtotal', cents: amount.cents };
  if (amount && words.TOTAL.test(text) && !words.GST_TOTAL.test(text))
    return { kind: 'total', cents: amount.cents };
  const size = Math.abs(amount?.cents ?? 0);
  if (words.CASH_OUT.test(name)) return size > 0 ? { kind: 'cashout', cents: size } : SKIP;
  if (words.ROUNDING.test(name) || (/^round$/i.test(name) && amount && size <= MAX_ROUND_OFF_CENTS)) {
    if (!amount) return { kind: 'rounding-label' };
    return size === 0 || size > MAX_ROUND_OFF_CENTS ? SKIP : billLine('round_off', 'Round off', amount);
  }
  if (matches([words.CHARGE, words.DAY_SURCHARGE, words.TIP], name)) {
    if (amount && amount.cents > 0) return billLine(chargeKind(name), name, amount);
    return name.length >= 3 ? { kind: 'bare', name } : SKIP;
  }
  const isTender = matches([words.TENDER, words.TENDER_ALONE, words.MASKED_CARD], name);
  return amount && isTender ? { kind: 'tender', cents: amount.cents } : null;
}

/** A total or a payment that is larger than any price. */
function largeSum(text: string): RowClass | null {
  const amount = trailingAmount(text, MAX_TOTAL_CENTS);
  const read = amount && billRow(text, nameBefore(text, amount), amount);
  return read && ['subtotal', 'total', 'tender'].includes(read.kind) ? read : null;
}

function chargeKind(name: string): 'surcharge' | 'tip' | 'fee' {
  if (/surcharge/i.test(name) || words.DAY_SURCHARGE.test(name)) return 'surcharge';
  return words.TIP.test(name) ? 'tip' : 'fee';
}

function measureRow(text: string, amount: RowAmount | null): RowClass | null {
  const weighed = weightIn(text);
  if (weighed) {
    const { name, measure } = weighed;
    const { impliedCents: _, ...plain } = measure;
    return name && amount && amount.cents > 0
      ? { kind: 'item', name, cents: amount.cents, ...plain, signed: amount.signed }
      : modifier('weight', text, amount, measure);
  }
  const counted = countIn(text);
  return counted && modifier('quantity', text, amount, { ...counted, multibuy: multibuyIn(text) });
}

function changeRow(text: string, name: string, amount: RowAmount | null): RowClass | null {
  const multibuy = multibuyIn(text);
  const change = words.CHANGES.find(([, pattern]) => pattern.test(name));
  if (change) {
    const [adjustment, pattern] = change;
    const descriptor = name.replace(pattern, '').trim();
    // "SPECIAL K CEREAL 5.00" is a product.
    const isProduct =
      words.namesSomething(descriptor) && !(adjustment === 'deposit' && words.PAID_AHEAD.test(name));
    if (adjustment === 'void' || !amount || amount.negative || !isProduct)
      return modifier(adjustment, text, amount, { descriptor, multibuy });
  }
  const descriptor = cleanName(withoutMultibuy(text).replace(TRAILING_AMOUNT, ' '));
  const isOffer = multibuy && (amount?.negative || !words.namesSomething(descriptor));
  return isOffer ? modifier('promotion', text, amount, { multibuy, descriptor }) : null;
}

/** A currency sign, a unit price, a count and a sign again, after which the price was cut off. */
const PRICE_AT_MARKER =
  /(?:AU?\$|AS|\$)\s*(\d{1,4}[.,]\d{2})\s*([0-9OIlY]{0,3})\s*(?:AU?\$|AS)\s*[0-9OIl.,@]*$/;

function unpricedRow(text: string, name: string): RowClass {
  const marked = PRICE_AT_MARKER.exec(text);
  const markedName = marked ? cleanName(text.slice(0, marked.index)) : '';
  if (marked && markedName.length >= 2 && !DATE_LIKE.test(markedName)) {
    const unitCents = money(marked[1] ?? '');
    const quantity = readQuantity(marked[2] ?? '');
    const cents = unitCents * quantity;
    return { kind: 'item', name: markedName, cents, quantity, unitCents, unit: null, signed: true };
  }
  const isNoise =
    name.length < 3 || matches([DATE_LIKE, /^\d+$/, words.COLUMN_HEAD, words.PRODUCT_DETAIL], name);
  return isNoise ? SKIP : { kind: 'bare', name };
}

function pricedRow(text: string, name: string, amount: RowAmount): RowClass {
  if (amount.negative) return modifier('discount', text, amount, { descriptor: name });
  if (name.length < 2 || !/[a-z]/i.test(name) || matches([DATE_LIKE, ...words.NO_NAME], name)) return SKIP;
  const product = nameAndMeasure(name, amount, leadingQuantity(text));
  if (product.name.length < 2) return SKIP;
  return { kind: 'item', ...product, cents: amount.cents, signed: amount.signed };
}

const nameBefore = (text: string, amount: RowAmount | null): string =>
  cleanName(amount ? text.slice(0, -amount.length) : text);

const matches = (patterns: readonly RegExp[], text: string): boolean =>
  patterns.some((pattern) => pattern.test(text));

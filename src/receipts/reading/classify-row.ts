/** What one printed row of a receipt is. */
import type { AdjustmentKind, LineKind } from '../records';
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

/** A row that changes or explains a product's line. */
export type Modifier = {
  kind: 'modifier';
  adjustment: AdjustmentKind;
  /** The whole row. */
  label: string;
  /** Names the product that it is about. */
  descriptor: string;
  cents: number | null;
  negative: boolean;
  /** "2 for $5" */
  multibuy: { count: number; cents: number } | null;
  quantity: number | null;
  unit: string | null;
  unitCents: number | null;
  /** What the quantity costs at its unit price. */
  impliedCents: number | null;
};

export type RowClass =
  | { kind: 'skip' | 'rounding-label' }
  | { kind: 'line'; line: Exclude<LineKind, 'product'>; name: string; cents: number; signed: boolean }
  | { kind: 'subtotal' | 'total' | 'cashout' | 'tender'; cents: number }
  /** A name without a price. */
  | { kind: 'bare'; name: string }
  | Modifier
  | {
      kind: 'item';
      name: string;
      cents: number;
      quantity: number | null;
      /** What a weight was measured in. */
      unit?: string;
      unitCents: number | null;
      signed: boolean;
    };

const NOT_ITEM_WORDS =
  /\b(gst|gsi|tax invoice|change|cash|eftpos|eft|credit|debit|card\s*(?:no|number|ending|[:.])|visa|mastercard|amex|balance|rounding|round\s*(?:up|down)|points|earned|abn|acn|receipt no|invoice|served by|operator|register|terminal|approved|approval|auth|aid:|tvr|arqc|psn|apsn|atc|aud|version|merch\s*id|term\s*id|purchase|thank|welcome|customer copy|merchant copy|items?\s*sold|no\.?\s*of\s*items|survey|www\.|mwst|tva|iva|r(?:ü|ue|u)ckgeld|wechselgeld|zur(?:ü|ue|u)ck|monnaie|rend(?:u|re)|cambio|resto|kembali(?:an)?)\b/i;
const HEX_ID = /^(?:[A-Z]{2,4}\s+)?[0-9A-F]{8,}(?:\s+[0-9A-F]{2,})*$/i;
const TOTAL_WORD =
  /\b(?:totals?|(?:net|bill)\s*am(?:oun)?t|(?:amount|net)\s*payable|jumlah|total[et]|totaal|ukupno|summe|gesamt(?:betrag|summe)?|zu\s*zahlen|importe)\b|(?:^|\s)[aà]\s*payer\b/i;
const SUBTOTAL_WORD =
  /\bsub-?\s?tota(?:le?|al)\b|^(?:taxable|gross)(?:\s*(?:am(?:oun)?t|value|sales))?[\s:]*[$\d]/i;
const WORDS_OF_TOTALS =
  /\b(?:sub|grand|totals?|sales?|amount|due|paid|given|payable|pay|to|for|this|incl?(?:uding|usive|uded|udes)?|tax(?:es)?|items?|bill|invoice|order|take[\s-]*(?:out|away)|eat[\s-]*in|dine[\s-]*in)\b/gi;
const GST_TOTAL = /\b(total\s*gst|gst\s*total|gst\s*(?:amount|content|payable))\b/i;
const SAVINGS_SUMMARY =
  /\b(total\s*(?:savings?|discounts?)|you\s*(?:have\s*)?saved|(?:your|today['’]?s)\s*savings?|savings?\s*today)\b/i;
/** On bills that come again and again, about the one before. */
const LAST_BILL =
  /\b(?:payments?\s*(?:received|made)|last\s*payment|(?:previous|opening)\s*(?:balance|bill)|(?:carried|brought)\s*forward|overdue)\b|^payments?\s*[-−]/i;
/** What each guest would pay. */
const GUEST_SHARE = /^(?:split\s*(?:by|between)|(?:amount\s*)?per\s*(?:person|guest|head)|each\s*pays)\b/i;
/** Said of a price that is the lower one already. */
const PRICE_REDUCED = /\bprice\s*reduced\b|^(?:was|rrp|reg(?:ular|\.)?\s*price)[\s:]*\$?\d/i;
const TENDER_WORDS =
  /^(cash|eftpos|eft|visa|mastercard|master\s*card|amex|debit|credit|card|amount\s*(?:paid|tendered|due|charged)|balance\s*(?:due|to\s*pay)|tendered|paid|gift\s*card)\b|^balance:?$/i;
/** The same on receipts of trips abroad, where nothing else stands on the row. */
const FOREIGN_TENDER =
  /^(?:geg(?:eben|\.)?(?:\s*bar)?|bar(?:geld)?|(?:giro|kredit|ec[\s-]?)karte|girocard|kartenzahlung|tender|esp[eè]ces|carte(?:\s*bancaire)?|cb|contant[ei]|efectivo|tarjeta|tunai|bayar)$/i;
/** On a card slip; without its amount it heads a column. */
const CHARGED_AMOUNT = /^amount(?:\s*paid)?:?$/i;
const MASKED_CARD = /(?:[*•]{3,}|x{4,})\s?\d{4}\b/i;
const CASH_OUT_WORDS = /^cash\s*-?\s*out\b/i;
const BILL_DISCOUNT_WORDS =
  /\b(vouchers?|coupons?|concessions?|rebates?|redeem(?:ed)?|redemptions?|promo\s*code|discount\s*code|(?:staff|team\s*member|employee|bill|order)\s*discount|off\s*(?:your\s*)?(?:shop|order|bill|total))\b/i;
const ROUNDING_WORDS =
  /^(?:cash\s*)?(?:rounding(?:\s*(?:adj(?:ustment)?|off|up|down))?|round(?:ed)?\s*(?:off|up|down|adj(?:ustment)?)|rndg?(?:\s*adj)?|rounding\s*amount)$/i;
const CHARGE_WORDS =
  /\b(corkage|(?:service|delivery|booking|bag|packaging|merchant|transaction|card|payment|processing|convenience|admin(?:istration)?|holiday|weekend|sunday|late|cancellation)\s*(?:fee|charge)s?)\b|\b(?:surcharges?(?:\s*(?:fee|amount))?|levy)(?:\s*\(?\d{1,2}(?:[.,]\d+)?\s*%\)?)?$/i;
const TIP_WORDS =
  /^(?:(?:staff|service|optional|added|suggested)\s*)?(?:tips?|gratuity|gratuities)(?:\s*(?:amount|added|included|incl\.?))?(?:\s*\(?\d{1,2}(?:[.,]\d+)?\s*%\)?)?\s*:?$/i;
const DELIVERY_WORD = /^delivery\s*:?$/i;

/** Often in the prices; where it comes on top, it is a line like others. */
const TAX_WORDS =
  /^(?:(?:incl(?:\.|udes?|uding|uded)?|sales|state|total|\d{1,2}(?:[.,]\d+)?\s*%)\s*)*(?:tax(?:es)?|vat|[cis]?gst)\b|\b(?:tax|vat)\s*incl/i;

/** The weight, its unit, the unit price, and what that price is for. */
const WEIGHED =
  /(\d+(?:[.,]\d+)?)\s*(kgs?|g|gm|grams?)\b(?:[^@]*@|\s*x\b|)\s*(?:AU?\$|AS|[$£€])?\s*(\d+(?:[.,]\d{1,3})?)\s*(?:[$£€]|EURO?)?\s*(?:\/|per\s*)\s*(\d+(?:[.,]\d+)?)?\s*(kgs?|100\s*g|g|ea|each)/i;
const COUNT_AT_PRICE = /^(?:qty\.?\s*)?(\d{1,3})\s*(?:stk\.?\s*)?(?:x|@|\*)\s*[$£€]?\s*(\d{1,4}[.,]\d{2})\b/i;
const MULTIBUY = /\b(\d{1,2})\s*(?:for\s*\$?|4\s*\$)\s*(\d{1,4}(?:[.,]\d{2})?)\b/i;
const PRICE_AT_MARKER =
  /(?:AU?\$|AS|\$)\s*(\d{1,4}[.,]\d{2})\s*([0-9OIlY]{0,3})\s*(?:AU?\$|AS)\s*[0-9OIl.,@]*$/;
const COUNT_AT_PRICE_END =
  /\s(?:qty\.?\s*)?(\d{1,3})\s*(?:x|@|\*)\s*[$£€]?\s*(\d{1,4}[.,]\d{2})\s*(?:each|ea)?\s*$/i;
const EACH_PRICE_END = /\s[$£€]?\s*\d{1,4}[.,]\d{2}\s*(?:each|ea)\s*$/i;

/** Restaurants print "2 PIZZA 22.00 44.00", "PIZZA 2 x 22.00 44.00", "PIZZA 22.00 x 2 44.00" or "PIZZA 22.00 44.00". */
const COLUMNS = [
  /^(?<count>\d{1,3})\s+(?<name>.*[a-z].*?)(?:\s+@)?\s+[$£€]?(?<price>\d{1,4}[.,]\d{2})(?:\s*(?:€|EURO?))?$/i,
  /^(?<name>.*[a-z].*?)\s+(?<count>\d{1,3}|\d+[.,]\d+(?=\s*kg))(?:\s*(?:ea|(?<unit>kg)))?(?:\s*[x@])?\s+[$£€]?(?<price>\d{1,4}[.,]\d{2})(?:\s*(?:€|EURO?))?$/i,
  /^(?<name>.*[a-z].*?)\s+[$£€]?(?<price>\d{1,4}[.,]\d{2})\s*x\s*(?<count>\d{1,3})$/i,
  /^(?<name>.*[a-z].*?)\s+[$£€]?(?<price>\d{1,4}[.,]\d{2})(?:\s*(?:€|EURO?))?$/i,
];

/** The first of these that a name begins with says what the row does. */
const KEYWORDS: readonly (readonly [AdjustmentKind, RegExp])[] = [
  [
    'void',
    /^(void(?:ed)?|cancell?(?:ed)?|refund(?:ed)?|return(?:ed)?|error\s*correct(?:ion)?|reversal|item\s*removed)\b/i,
  ],
  [
    'deposit',
    /^(?:less:?\s+)?(container\s*deposit|cont\.?\s*dep(?:osit)?|deposit|cds|c\.d\.s\.?|10c\s*(?:refund|deposit))\b/i,
  ],
  [
    'loyalty',
    /^(fly\s*-?buys?|everyday\s*rewards|rewards?\s*(?:price|saving|discount)|members?(?:hip)?\s*(?:price|offer|saving|discount)|loyalty\s*(?:price|saving|discount)|card\s*price|club\s*price|onecard)\b/i,
  ],
  ['promotion', /^(multi\s*-?buy|meal\s*deal|bundle|mix\s*(?:&|and)\s*match|combo|promo(?:tion(?:al)?)?)\b/i],
  [
    'discount',
    /^(sav(?:e|ed|ings?)|discount|special(?!\s*k\b)|markdown|marked\s*down|half\s*price|1\/2\s*price|price\s*(?:save|saving|cut|drop|match|reduction)|reduced|clearance|\d+%\s*off|\$\d+(?:[.,]\d{2})?\s*off)\b/i,
  ],
];

/** A deposit that was paid before, and not one for a container. */
export const PAID_AHEAD = /^less\b|\bdeposit\s*(?:paid|received)$/i;

/** Column heads, which look like names. */
const COLUMN_HEAD = /^(?:each|ea|qty|nett?|description|amount|price|item)\.?$/i;
/** "LITRES 27.82" says how much fuel it was. */
const LONE_MEASURE = /^(?:lit(?:re|er)s?|ltrs?|vol(?:ume)?|quantity)\W*$/i;
const LONE_MARKER = /^(?:AU?\$?|AS)$/i;
/** A row of the taxes by rate: "B= 7,0% 10,20 0,71 10,91". */
const TAX_RATE = /^[a-z]?\s*[=:]?\s*\d{1,2}(?:[.,]\d+)?\s*%[\d\s.,]*$/i;

const SKIP: RowClass = { kind: 'skip' };

export function classifyRow(row: string): RowClass {
  const text = row.trim();
  const amount = trailingAmount(text);
  const name = cleanName(amount ? text.slice(0, -amount.length) : text);
  if (
    !text ||
    SAVINGS_SUMMARY.test(text) ||
    LAST_BILL.test(text) ||
    GUEST_SHARE.test(text) ||
    (PRICE_REDUCED.test(text) && !amount?.negative)
  )
    return SKIP;
  return (
    (amount ? null : largeSum(text)) ??
    billRow(text, name, amount) ??
    measureRow(text, amount) ??
    keywordRow(text, name, amount) ??
    multibuyRow(text, amount) ??
    (NOT_ITEM_WORDS.test(text) || TAX_WORDS.test(name) ? SKIP : null) ??
    (amount ? pricedRow(text, name, amount) : unpricedRow(text, name))
  );
}

/**
 * A row that was skipped for one of its words, read as the product that it may be all the same: "WELCOME MAT 20.00".
 * Null when nothing but such words stands before its amount.
 */
export function skippedProduct(row: string): RowClass | null {
  const text = row.trim();
  const amount = trailingAmount(text);
  if (!amount?.cents) return null;
  const name = cleanName(text.slice(0, -amount.length));
  const words = name.replace(new RegExp(NOT_ITEM_WORDS, 'gi'), ' ').replace(WORDS_OF_TOTALS, ' ');
  if (!hasProductResidue(words) && !TAX_WORDS.test(name)) return null;
  if (amount.negative) return billLine('bill_discount', name, amount);
  const read = pricedRow(text, name, amount);
  return read.kind === 'item' ? read : null;
}

/** The word of a way to pay, without an amount. */
export function isTenderLabel(row: string): boolean {
  const text = row.trim();
  return text.length <= 20 && TENDER_WORDS.test(text) && !trailingAmount(text);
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

/** Rows about the bill as a whole: discounts, totals, rounding, charges and payments. */
function billRow(text: string, name: string, amount: RowAmount | null): RowClass | null {
  if (amount?.negative && BILL_DISCOUNT_WORDS.test(name)) return billLine('bill_discount', name, amount);
  const isSubtotal = SUBTOTAL_WORD.test(text);
  if (amount && isSubtotal) return { kind: 'subtotal', cents: amount.cents };
  if (amount && TOTAL_WORD.test(text) && !GST_TOTAL.test(text)) return { kind: 'total', cents: amount.cents };
  if (CASH_OUT_WORDS.test(name)) {
    return amount?.cents ? { kind: 'cashout', cents: Math.abs(amount.cents) } : SKIP;
  }
  const size = Math.abs(amount?.cents ?? 0);
  if (ROUNDING_WORDS.test(name) || (/^round$/i.test(name) && amount && size <= MAX_ROUND_OFF_CENTS)) {
    if (!amount) return { kind: 'rounding-label' };
    return size === 0 || size > MAX_ROUND_OFF_CENTS ? SKIP : billLine('round_off', 'Round off', amount);
  }
  if (CHARGE_WORDS.test(name) || TIP_WORDS.test(name) || DELIVERY_WORD.test(name)) {
    if (amount && amount.cents > 0) return billLine(chargeKind(name), name, amount);
    return name.length >= 3 ? { kind: 'bare', name } : SKIP;
  }
  return amount &&
    (TENDER_WORDS.test(name) ||
      FOREIGN_TENDER.test(name) ||
      CHARGED_AMOUNT.test(name) ||
      MASKED_CARD.test(name))
    ? { kind: 'tender', cents: amount.cents }
    : null;
}

/** A total or a payment that is larger than any price. */
function largeSum(text: string): RowClass | null {
  const amount = trailingAmount(text, MAX_TOTAL_CENTS);
  const read = amount && billRow(text, cleanName(text.slice(0, -amount.length)), amount);
  return read && ['subtotal', 'total', 'tender'].includes(read.kind) ? read : null;
}

const billLine = (
  line: Exclude<LineKind, 'product'>,
  name: string,
  { cents, signed }: RowAmount,
): RowClass => ({ kind: 'line', line, name, cents, signed });

function chargeKind(name: string): 'surcharge' | 'tip' | 'fee' {
  if (/surcharge/i.test(name)) return 'surcharge';
  return TIP_WORDS.test(name) ? 'tip' : 'fee';
}

/** How much of a product it was: "0.512kg @ $5.99/kg", "2 @ $1.50". */
function measureRow(text: string, amount: RowAmount | null): RowClass | null {
  const weighed = WEIGHED.exec(text);
  if (weighed) {
    const weight = weightOf(weighed);
    const after = text.slice(weighed.index + weighed[0].length).replace(TRAILING_AMOUNT, '');
    const name = [text.slice(0, weighed.index), after]
      .map(cleanName)
      .find((words) => hasProductResidue(words.replace(/\b(?:weight|gross|tare)\b/gi, ' ')));
    return name && amount && amount.cents > 0
      ? { kind: 'item', name, cents: amount.cents, ...weight, signed: amount.signed }
      : modifier('weight', text, amount, weight);
  }

  const counted = COUNT_AT_PRICE.exec(text);
  if (!counted || hasProductResidue(text.slice(counted[0].length).replace(TRAILING_AMOUNT, ' '))) return null;
  const quantity = Number(counted[1]);
  const unitCents = money(counted[2] ?? '');
  return modifier('quantity', text, amount, { quantity, unitCents, impliedCents: unitCents * quantity });
}

function weightOf([, weight = '', weightUnit = '', price = '', per, perUnit = '']: RegExpExecArray) {
  const value = decimal(weight);
  const perAmount = per ? decimal(per) : 1;
  const word = perUnit.toLowerCase().replace(/\s/g, '');
  const unitCents = money(price);
  const isEach = word.startsWith('ea');
  const grams = /^k/i.test(weightUnit) ? value * 1000 : value;
  return {
    quantity: isEach ? value : grams / 1000,
    unit: isEach ? 'ea' : perAmount > 0 && perAmount !== 1 ? `${perAmount}${word}` : word,
    unitCents,
    impliedCents: Math.round((unitCents * (isEach ? value : inUnit(grams, word))) / (perAmount || 1)),
  };
}

function inUnit(grams: number, unit: string): number {
  if (unit === '100g') return grams / 100;
  return unit === 'g' ? grams : grams / 1000;
}

const decimal = (text: string) => Number.parseFloat(text.replace(',', '.'));

function keywordRow(text: string, name: string, amount: RowAmount | null): RowClass | null {
  const found = KEYWORDS.find(([, words]) => words.test(name));
  if (!found) return null;
  const [adjustment, words] = found;
  const descriptor = name.replace(words, '').trim();
  // "SPECIAL K CEREAL 5.00" is a product.
  const isProduct = hasProductResidue(descriptor) && !(adjustment === 'deposit' && PAID_AHEAD.test(name));
  if (adjustment !== 'void' && amount && !amount.negative && isProduct) return null;
  return modifier(adjustment, text, amount, { descriptor, multibuy: multibuyOf(MULTIBUY.exec(text)) });
}

function multibuyRow(text: string, amount: RowAmount | null): RowClass | null {
  const found = MULTIBUY.exec(text);
  if (!found || hasProductResidue(text.replace(MULTIBUY, ' ').replace(TRAILING_AMOUNT, ' '))) return null;
  return modifier('promotion', text, amount, { multibuy: multibuyOf(found) });
}

const multibuyOf = (found: RegExpExecArray | null): Modifier['multibuy'] =>
  found && { count: Number(found[1]), cents: money(found[2] ?? '') };

/** Whether a text still names something when the usual words of prices are gone. */
export const hasProductResidue = (text: string) =>
  /[a-z]{3}/i.test(text.replace(/\b(?:price|savings?|off|item|net|each|ea)\b/gi, ''));

function unpricedRow(text: string, name: string): RowClass {
  const marked = PRICE_AT_MARKER.exec(text);
  const markedName = marked ? cleanName(text.slice(0, marked.index)) : '';
  if (marked && markedName.length >= 2 && !DATE_LIKE.test(markedName)) {
    const unitCents = money(marked[1] ?? '');
    const quantity = readQuantity(marked[2] ?? '');
    return { kind: 'item', name: markedName, cents: unitCents * quantity, quantity, unitCents, signed: true };
  }
  const isNoise = name.length < 3 || DATE_LIKE.test(name) || /^\d+$/.test(name) || COLUMN_HEAD.test(name);
  return isNoise ? SKIP : { kind: 'bare', name };
}

function pricedRow(text: string, name: string, amount: RowAmount): RowClass {
  if (amount.negative) return modifier('discount', text, amount, { descriptor: name });
  const isNoise =
    name.length < 2 ||
    LONE_MARKER.test(name) ||
    LONE_MEASURE.test(name) ||
    !/[a-z]/i.test(name) ||
    DATE_LIKE.test(name) ||
    TAX_RATE.test(name) ||
    HEX_ID.test(name);
  if (isNoise) return SKIP;

  const columns = columnsOf(name, amount.cents, leadingQuantity(text));
  if (columns) return { kind: 'item', ...columns, cents: amount.cents, signed: amount.signed };
  const counted = COUNT_AT_PRICE_END.exec(name);
  const itemName = name.replace(counted ? COUNT_AT_PRICE_END : EACH_PRICE_END, '').trim();
  if (itemName.length < 2) return SKIP;
  return {
    kind: 'item',
    name: itemName,
    cents: amount.cents,
    quantity: counted ? Number(counted[1]) : leadingQuantity(text),
    unitCents: counted ? money(counted[2] ?? '') : null,
    signed: amount.signed,
  };
}

/** A count and the price of one, where they come to the price at the end. */
function columnsOf(
  text: string,
  cents: number,
  leadingCount: number | null,
): { name: string; quantity: number | null; unitCents: number | null; unit?: string } | null {
  for (const pattern of COLUMNS) {
    const { name = '', count, unit, price = '' } = pattern.exec(text)?.groups ?? {};
    const unitCents = money(price);
    // The count between them is a single digit, which text recognition easily loses.
    const lostCount = [2, 3, 4, 5, 6, 7, 8, 9].find((times) => times * unitCents === cents) ?? null;
    const quantity = count ? decimal(count) : (leadingCount ?? lostCount);
    if (name.length >= 2 && Math.round(unitCents * (quantity ?? 1)) === cents)
      return { name, quantity, unitCents: quantity && unitCents, ...(unit && { unit: 'kg' }) };
  }
  return null;
}

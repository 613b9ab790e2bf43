/** How much of a product a row says it was, and what one of it costs. */
import { cleanName, isLoneAmount, money, type RowAmount, TRAILING_AMOUNT, trailingAmount } from './row-text';
import { namesSomething } from './row-words';

export type RowMeasure = {
  quantity: number | null;
  /** What the unit price is for, as printed: "kg", "100g", "ea" … */
  unit: string | null;
  unitCents: number | null;
};

type PricedMeasure = RowMeasure & { /** What the quantity costs at its unit price. */ impliedCents: number };

/** The weight, its unit, perhaps the name, the unit price, and what that price is for. "@" is sometimes read as "a". */
const WEIGHED =
  /(\d+(?:[.,]\d+)?)\s*(kgs?|g|gm|grams?)\b(?:([^@]*)(?:@|\sat?\b)|\s*x\b|)\s*(?:AU?\$|AS|[$£€])?\s*(\d+(?:[.,]\d{1,3})?)\s*(?:[$£€]|EURO?)?\s*(?:\/|per\s*)\s*(\d+(?:[.,]\d+)?)?\s*(kgs?|100\s*g|g|ea|each)/i;
/** "0.342 x $27.90 per kg" */
const WEIGHT_ALONE = /^\d+[.,]\d{3}(?=\s*[@x].*(?:\/|per)\s*kg)/i;
/** "1.120 kg @ 27.99" */
const PRICE_OF_KILO = /(?<![a-z])kgs?\s*[@x]\s*\$?\d{1,4}[.,]\d{2}(?=\s+[^\s/p]|$)/i;
/** Some tills print the product's code before it. */
const COUNTED =
  /^(?:\d{6,14}\s+)?(?:qty[.:]?\s*)?(\d{1,3})(?:[.,]0*)?\s*(?:(?:stk|ea|each|pcs?)\b\.?\s*)?(?:x|@|\*|at?\b|(?<=^qty.*)[-·•:])\s*[$£€]?\s*(\d{1,4}[.,]\d{2})(?!\d)/i;
/** "0.642 3.99", before what it comes to: some tables have these columns below the name. */
const COLUMNS_BELOW = /^(\d{1,3}(?:[.,]\d{3})?)\s+\$?(\d{1,4}[.,]\d{2})$/;
/** Of fuel, cloth and the like, whose measure is no part of a line. "CPL" are cents per litre. */
const OTHER_UNITS =
  /^(?:(?:x|qty|quantity|ea(?:ch)?|pcs?|kgs?|c|cpl|per|l|ltrs?|lit(?:re|er)s?|lbs?|oz|gal(?:lons?)?|m|mtrs?|met(?:re|er)s?)\s*)*$/i;
const MULTIBUY = /\b(\d{1,2})\s*(?:for\s*\$?|4\s*\$)\s*(\d{1,4}(?:[.,]\d{2})?)\b/i;

/** "0.512kg @ $5.99/kg", with the name that may stand on the same row. */
export function weightIn(row: string): { name: string | undefined; measure: PricedMeasure } | null {
  const text = row.replace(PRICE_OF_KILO, '$&/kg').replace(WEIGHT_ALONE, '$& kg');
  const found = WEIGHED.exec(text);
  if (!found) return null;
  const [all, weight = '', weightUnit = '', between = '', price = '', per, perUnit = ''] = found;
  const after = text.slice(found.index + all.length).replace(TRAILING_AMOUNT, '');
  const name = [text.slice(0, found.index), between, after]
    .map(cleanName)
    .find((words) => namesSomething(words.replace(/\b(?:weight|gross|tare)\b/gi, ' ')));

  const value = decimal(weight);
  const perAmount = per ? decimal(per) : 1;
  const unit = perUnit.toLowerCase().replace(/\s/g, '');
  const unitCents = money(price);
  if (unit.startsWith('ea')) {
    const impliedCents = Math.round((unitCents * value) / (perAmount || 1));
    return { name, measure: { quantity: value, unit: 'ea', unitCents, impliedCents } };
  }
  const grams = /^k/i.test(weightUnit) ? value * 1000 : value;
  const gramsPerUnit = { '100g': 100, g: 1 }[unit] ?? 1000;
  return {
    name,
    measure: {
      quantity: grams / 1000,
      unit: perAmount > 0 && perAmount !== 1 ? `${perAmount}${unit}` : unit,
      unitCents,
      impliedCents: Math.round((unitCents * (grams / gramsPerUnit)) / (perAmount || 1)),
    },
  };
}

/** "2 @ $1.50", "2.00 EA x 1.50" or "2 FOR $3.00 3.00", unless a product stands behind it. */
export function countIn(text: string): PricedMeasure | null {
  const group = multibuyIn(text);
  const price = withoutMultibuy(text);
  if (group && isLoneAmount(price) && trailingAmount(price)?.cents === group.cents) {
    const { count, cents } = group;
    return { quantity: count, unit: null, unitCents: Math.round(cents / count), impliedCents: cents };
  }
  const columns = columnsIn(text);
  if (columns) return columns;
  const found = COUNTED.exec(text);
  if (!found || namesSomething(text.slice(found[0].length).replace(TRAILING_AMOUNT, ' '))) return null;
  const quantity = Number(found[1]);
  const unitCents = money(found[2] ?? '');
  return { quantity, unit: null, unitCents, impliedCents: unitCents * quantity };
}

function columnsIn(text: string): PricedMeasure | null {
  const amount = trailingAmount(text);
  const [, count = '', price = ''] = (amount && COLUMNS_BELOW.exec(text.slice(0, -amount.length))) ?? [];
  const quantity = decimal(count);
  const unitCents = money(price);
  const impliedCents = Math.round(unitCents * quantity);
  return amount && impliedCents === amount.cents ? { quantity, unit: null, unitCents, impliedCents } : null;
}

/** "42.31 L @ 189.9 c/L", "0.640 @ $6.50/kg", "24.90 x 2" and "Qty 1" name no product. */
export const isOtherMeasure = (text: string): boolean =>
  /^\W*(?:(?:qty|quantity)\W*)?\d/i.test(text) && OTHER_UNITS.test(text.replace(/[^a-z]+/gi, ' ').trim());

/** "Qty: 2" */
export function countAlone(text: string): number | null {
  const [, count] = /^(?:qty|quantity)\W*([1-9]\d?)$/i.exec(text.trim()) ?? [];
  return count ? Number(count) : null;
}

export type Multibuy = { count: number; cents: number };

/** "2 for $5" */
export function multibuyIn(text: string): Multibuy | null {
  const found = MULTIBUY.exec(text);
  return found && { count: Number(found[1]), cents: money(found[2] ?? '') };
}

export const withoutMultibuy = (text: string): string => text.replace(MULTIBUY, ' ');

const ONE = '[$£€]?(?<price>\\d{1,4}[.,]\\d{2}|\\d{1,3}(?:,\\d{3})+\\.\\d{2})(?:\\s*(?:€|EURO?))?';
const NAME = '(?<name>.*[a-z].*?)';
/** Restaurants print "2 PIZZA 22.00 44.00", "PIZZA 2 x 22.00 44.00", "PIZZA 22.00 x 2 44.00" or "PIZZA 22.00 44.00". */
const COLUMNS = [
  new RegExp(`^(?<count>\\d{1,3})\\s+${NAME}(?:\\s+@)?\\s+${ONE}$`, 'i'),
  new RegExp(
    `^${NAME}\\s+(?:(?<ordered>\\d{1,3})\\s+(?=\\k<ordered>\\s))?(?<count>\\d{1,3}|\\d+[.,](?:\\d{3}|\\d+(?=\\s*kg)))(?:\\s*(?:ea|(?<unit>kg)))?(?:\\s*[x@])?\\s+${ONE}$`,
    'i',
  ),
  new RegExp(`^${NAME}\\s+${ONE}\\s*x\\s*(?<count>\\d{1,3})$`, 'i'),
  new RegExp(`^${NAME}(?:\\s+@)?\\s+${ONE}$`, 'i'),
];
const COUNT_AT_END =
  /\s(?:qty\.?\s*)?(\d{1,3})\s*(?:x|@|\*)\s*[$£€]?\s*(\d{1,4}[.,]\d{2})\s*(?:each|ea)?\s*$/i;
/** "FLAT WHITE x 2", "3.50 x 1.240kg" */
const TIMES_AT_END = /\s+[x×]\s*(\d{1,2}|\d+[.,]\d+\s*(?<unit>kg))$/i;
const EACH_AT_END = /\s[$£€]?\s*\d{1,4}[.,]\d{2}\s*(?:each|ea)\s*$/i;

/** Takes a name apart from the count and the price of one that stand behind it, before what all of them cost. */
export function nameAndMeasure(
  text: string,
  { cents }: Pick<RowAmount, 'cents'>,
  leadingCount: number | null,
): RowMeasure & { name: string } {
  for (const pattern of COLUMNS) {
    const { name = '', count, unit, price = '' } = pattern.exec(text)?.groups ?? {};
    const unitCents = money(price);
    // The count between them is a single digit, which text recognition easily loses.
    const lostCount = [2, 3, 4, 5, 6, 7, 8, 9].find((times) => times * unitCents === cents) ?? null;
    const quantity = count ? decimal(count) : (leadingCount ?? lostCount);
    if (name.length >= 2 && Math.round(unitCents * (quantity ?? 1)) === cents)
      return { name, quantity, unitCents: quantity && unitCents, unit: unit ? 'kg' : null };
  }
  const counted = COUNT_AT_END.exec(text);
  if (!counted) {
    const times = TIMES_AT_END.exec(text);
    return {
      name: text.replace(EACH_AT_END, '').trim(),
      quantity: times ? decimal(times[1] ?? '') : leadingCount,
      unitCents: null,
      unit: times?.groups?.unit ? 'kg' : null,
    };
  }
  return {
    name: text.slice(0, counted.index).trim(),
    quantity: Number(counted[1]),
    unitCents: money(counted[2] ?? ''),
    unit: null,
  };
}

const decimal = (text: string): number => Number.parseFloat(text.replace(',', '.'));

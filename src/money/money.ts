/** The largest amount that an expense or an entry may have: just under 100,000,000 currency units. */
export const MAX_AMOUNT_CENTS = 9_999_999_999;

/** What a price field may hold while it is being typed; a lone "." and a trailing "." are on the way to one. */
const PRICE_TYPING_RE = /^-?\d*(\.\d{0,2})?$/;
/** "1,234.50" */
const GROUPED_PRICE_RE = /^-?[1-9]\d{0,2}(,\d{3})+(\.\d{0,2})?$/;
/** A minus is no decoration. */
const AROUND_PRICE_RE = /^[^\d.,−-]+|[^\d.,−-]+$/g;

const SYMBOLS: Readonly<Record<string, string>> = {
  AUD: '$',
  USD: '$',
  CAD: '$',
  GBP: '£',
  NPR: 'रू',
  EUR: '€',
};

/** Whole cents of an amount in currency units; an exact half goes up, towards positive infinity. */
export function toCents(amount: number): number {
  // Adding zero turns the -0 that rounding a tiny negative amount gives into a plain 0.
  return Math.round(amount * 100) + 0;
}

/** An amount in currency units, as the backend's columns hold it. */
export function toDollars(cents: number): number {
  return (Math.round(cents) + 0) / 100;
}

/** Text like "-$1,234.50" for a signed amount in currency units. */
export function formatMoney(amount: number, currency = 'AUD'): string {
  const sign = amount < 0 ? '-' : '';
  return `${sign}${moneySign(currency)}${moneyDigits(Math.abs(amount))}`;
}

/** The same for cents. */
export const formatCents = (cents: number, currency = 'AUD'): string =>
  formatMoney(toDollars(cents), currency);

/** "1234.50", as an amount field holds it. */
export const amountText = (cents: number): string => toDollars(cents).toFixed(2);

/** The sign that `formatMoney` puts before the figure. */
export const moneySign = (currency = 'AUD'): string => tableSymbol(currency) ?? '$';

const platformSymbols = new Map<string, string>();

/** The sign that the platform prints for a currency, for amount fields; the code itself where there is none. */
export function currencySymbol(currency: string): string {
  const known = platformSymbols.get(currency);
  if (known !== undefined) return known;
  const symbol = platformSymbol(currency);
  platformSymbols.set(currency, symbol);
  return symbol;
}

/** A missing amount counts as too large, so that it can never be saved. */
export function amountTooLarge(cents: number | null | undefined): boolean {
  return !(typeof cents === 'number' && cents <= MAX_AMOUNT_CENTS);
}

/**
 * What a price field holds after a keystroke or a paste: a text that is no price on its way does not take. A comma is a
 * point unless it groups thousands; signs, codes and blanks around an amount go.
 */
export function nextPriceText(current: string, typed: string, signed = false): string {
  const amount = typed.replace(AROUND_PRICE_RE, '');
  const text = GROUPED_PRICE_RE.test(amount) ? amount.replaceAll(',', '') : amount.replace(',', '.');
  const takes = PRICE_TYPING_RE.test(text) && (text !== '' || typed === '');
  return takes && (signed || !text.startsWith('-')) ? text : current;
}

function tableSymbol(currency: string): string | undefined {
  return Object.hasOwn(SYMBOLS, currency) ? SYMBOLS[currency] : undefined;
}

function platformSymbol(currency: string): string {
  try {
    const parts = new Intl.NumberFormat('en-AU', { style: 'currency', currency }).formatToParts(0);
    return parts.find((part) => part.type === 'currency')?.value ?? currency;
  } catch {
    return tableSymbol(currency) ?? currency;
  }
}

/** Without the platform's formatter: its first use alone would hold up the app's start. */
const moneyDigits = (amount: number): string => amount.toFixed(2).replace(/\B(?=(\d{3})+\.)/g, ',');

/** What a read photo gives to a form. */

import { tidyVendor } from '@/money/merchants';
import { toCents } from '@/money/money';
import type {
  LateFill,
  PaymentRead,
  PhotoFailure,
  PhotoFill,
  PhotoReadResult,
  ReceiptParseItem,
  ReceiptRead,
} from '../records';
import { coversItems } from './normalize-rows';
import { trailingAmount, wordsOf } from './row-text';
import { REFUND } from './row-words';

export const PHOTO_FAILURE_NOTE: Readonly<Record<PhotoFailure, string>> = {
  unreadable: 'Couldn’t read this one. Add the details below.',
  limited: 'That’s a lot of photos read for now. Add the details below.',
  'not-ready': 'The reader is still getting ready. Add the details below.',
  refund: 'This receipt is a refund. Lower the expense it was for instead.',
};

/** Names that stand in for one that was not found. */
const NO_MERCHANT = new Set(['receipt', 'groceries']);

/** "TOTAL REFUND", "REFUND VISA DEBIT", "REFUNDED TO CARD **** 4411": nothing else is said. */
const REFUNDED =
  /^(?=.*\brefund)(?:(?:refund(?:ed)?|total|amount|due|to|cash|eft\w*|visa|master\s*card|amex|debit|credit|gift|card|paypal|afterpay)\b\W*|[*x•]*\s?\d{4}$)+$/i;

/** Restaurants print "Table 14" or "Covers: 4". */
const TABLE = /^(?:table|covers?)\s*(?:no\.?|number|#|:)?\s*\d{1,3}\b(?![.,]\d)/i;

export type FillOrFailure =
  { fill: PhotoFill; failure?: undefined } | { fill?: undefined; failure: PhotoFailure };

export function photoFill(result: PhotoReadResult): FillOrFailure {
  switch (result.kind) {
    case 'receipt': {
      if (isRefund(result.read)) return { failure: 'refund' };
      const fill = receiptFill(result.read);
      if (!result.later) return { fill };
      // The lines of a read that does not add up would only be replaced under the user's hands.
      const { lines: _, ...top } = fill;
      return { fill: { ...top, cashOutCents: null, itemsPending: true } };
    }
    case 'payment':
      return { fill: paymentFill(result.payment) };
    case 'too-many':
      return { failure: 'limited' };
    case 'not-ready':
      return { failure: 'not-ready' };
    case 'nothing':
      return { failure: 'unreadable' };
  }
}

/** The fill with the lines of a better read, when one is under way. It never fails. */
export function laterFill(result: PhotoReadResult): Promise<LateFill> | null {
  if (result.kind !== 'receipt' || !result.later) return null;
  return result.later
    .catch(() => result.read)
    .then((read) => ({ fill: receiptFill(read), snapshot: read.snapshot }));
}

/** Whether money came back as a whole. Somebody may also return one thing and pay for another. */
function isRefund(read: ReceiptRead): boolean {
  const items = read.kind === 'items' ? read.items : [];
  const sum = items.reduce((total, { price }) => total + price, 0);
  const total = read.kind === 'items' ? (read.printedTotal ?? sum) : read.total;
  // Without any lines, a minus is that of a payment.
  if (items.length > 0 && total < 0) return true;
  const isReturned = ({ kind, name, price }: ReceiptParseItem) =>
    price < 0 && (kind === 'product' || REFUND.test(name));
  const isRefunded = ({ text }: { text: string }) =>
    REFUNDED.test(wordsOf(text)) && Math.abs(trailingAmount(text)?.cents ?? 0) === toCents(total);
  return !(sum > 0 && items.some(isReturned)) && read.snapshot.lines.some(isRefunded);
}

function receiptFill(read: ReceiptRead): PhotoFill {
  const { merchant, moment } = read;
  const vendor = NO_MERCHANT.has(merchant.trim().toLowerCase()) ? null : tidyVendor(merchant);
  const atTable = read.snapshot.lines.some(({ text }) => TABLE.test(text.trim()));
  const top = {
    kind: 'receipt',
    vendor,
    description: vendor,
    moment,
    ...(atTable ? { atTable } : {}),
  } as const;
  if (isRefund(read)) return { ...top, amountCents: null, items: [], printedCents: null };
  if (read.kind === 'total') {
    return { ...top, amountCents: centsOf(read.total), items: [], printedCents: null };
  }
  const items = read.items
    .filter(({ voided, name }) => !voided && name.trim())
    .map(({ name, price }) => ({ name, cents: toCents(price) }))
    .filter(({ cents }) => cents !== 0);
  const itemsCents = items.reduce((total, { cents }) => total + cents, 0);
  const printedCents = centsOf(read.printedTotal);
  return {
    ...top,
    amountCents: printedCents ?? (itemsCents > 0 ? itemsCents : null),
    items,
    printedCents,
    lines: read.items,
    cashOutCents: centsOf(read.cashOut),
  };
}

/** A card's slip leaves the lines of its receipt, but the bill of another shop has no use for them. */
export function outdatesLines(
  { vendor, items, itemsPending }: PhotoFill,
  linesVendor: string | null,
): boolean {
  if (items.length > 0 || itemsPending || !vendor || !linesVendor) return false;
  return !coversItems([{ name: linesVendor }], [{ name: vendor }]);
}

function paymentFill({ amount, payee, reference, moment, category }: PaymentRead): PhotoFill {
  const vendor = tidyVendor(payee);
  return {
    kind: 'payment',
    amountCents: centsOf(amount),
    vendor,
    description: reference ?? vendor,
    moment,
    items: [],
    printedCents: null,
    ...(category ? { category } : {}),
  };
}

/** Payments are shown with a minus; a form wants their size. */
function centsOf(amount: number | null): number | null {
  const cents = toCents(Math.abs(amount ?? 0));
  return cents > 0 && Number.isFinite(cents) ? cents : null;
}

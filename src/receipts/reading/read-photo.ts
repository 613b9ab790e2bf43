/** Reads a photo of a receipt or of a payment: on the backend, else on the phone. */
import { callFunction } from '@/core/backend/call-function';
import { pickedImageBase64 } from '@/core/photos/encode';
import { isTooManyRequests } from '@/core/problems';
import { settleWithin } from '@/core/settle-within';
import { guardMoment } from '@/money/purchase-moment';
import type { OcrLine, PaymentRead, PhotoReadResult, ReceiptParse, ReceiptRead } from '../records';
import { looksLikePayment } from './looks-like-payment';
import { parseOcrLines } from './parse-ocr-lines';
import { mergePayment, paymentFromReply, readPaymentLines } from './payment-screen';
import { withoutStatusBar } from './screen-lines';
import { namedPrices, type ParseReceiptReply, serverLines, startServerRead } from './server-read';
import { isModelPending, isOcrAvailable, recognize } from './text-recogniser';

/**
 * Each request gets this limit for itself, so a first read followed by a payment read may take up
 * to 70 seconds.
 */
const MAX_WAIT_MS = 35_000;

type PhotoToRead = {
  uri: string;
  /** As the picker gave it. */
  base64?: string | null;
  /** The categories that a payment may be put in. */
  categories?: readonly string[];
  /** A second, slower look is taken. */
  onStage?: (stage: 'closer') => void;
};

type Answer = { data: unknown; error: unknown };
type Ask = (more?: Record<string, unknown>) => Promise<Answer>;

/**
 * A timeout arrives as an ordinary answer with an error, so it takes the same paths as a failed
 * call.
 */
const TIMED_OUT: Answer = { data: null, error: new Error('parse-receipt timed out') };

export async function readPhoto(photo: PhotoToRead): Promise<PhotoReadResult> {
  // A rejection, such as from encoding the photo, becomes null and so leads to the phone. Only
  // null does: 'too-many' is returned as it is.
  const read = await readOnBackend(photo).catch(() => null);
  return read ?? (isOcrAvailable ? readOnPhone(photo.uri) : { kind: 'nothing' });
}

async function readOnBackend({
  uri,
  base64,
  categories = [],
  onStage,
}: PhotoToRead): Promise<PhotoReadResult | null> {
  const imageBase64 = await pickedImageBase64({ uri, base64 });
  // Every request sends the same encoded photo, and failures are turned into answers, so callers
  // check `error` instead of catching.
  const ask: Ask = (more) => {
    const body = { imageBase64, mediaType: 'image/jpeg', ...more };
    const answer = callFunction('parse-receipt', body).then(
      (data) => ({ data, error: null }),
      (error) => ({ data: null, error }),
    );
    return settleWithin<Answer>(answer, MAX_WAIT_MS, TIMED_OUT);
  };
  const { data, error } = await ask();
  // This has to come before the general check below, which would return null and have the phone
  // read the photo instead.
  if (isTooManyRequests(error)) return { kind: 'too-many' };
  if (error || !isReply(data) || data.configured === false) return null;

  const lines = serverLines(data);
  if (lines.length > 0 && looksLikePayment(lines, data.items.length)) {
    // The callback runs only if the lines leave the amount or the payee open, so `onStage` isn't
    // called for a payment that the first answer settles.
    const payment = await readPayment(lines, data.total, async () => {
      onStage?.('closer');
      const answer = await ask({ engine: 'payment', ...(categories.length > 0 ? { categories } : {}) });
      return answer.error ? null : paymentFromReply(answer.data);
    });
    // With neither amount nor payee, the same answer is read as a receipt after all.
    if (hasPayment(payment)) return { kind: 'payment', payment };
  }
  const receipt = lines.length > 0 ? { ...data, lines: withoutStatusBar(lines) } : data;
  const { first, later } = startServerRead(receipt, async (firstRead) => {
    const answer = await ask({ engine: 'claude', firstRead });
    return !answer.error && isReply(answer.data) ? answer.data : null;
  });
  return first && { kind: 'receipt', read: first, ...(later ? { later } : {}) };
}

/** Reads the lines, and asks the payment reader for what they leave open. */
async function readPayment(
  lines: readonly OcrLine[],
  total: unknown,
  askPayment: () => Promise<PaymentRead | null>,
): Promise<PaymentRead> {
  const read = readPaymentLines(lines);
  // An amount found in the lines wins, even 0. Without one, a total of 1250 is taken, while 0 or
  // the text "1250" leaves the amount null and so causes another request.
  const payment = { ...read, amount: read.amount ?? (typeof total === 'number' && total > 0 ? total : null) };
  return payment.amount === null || !payment.payee ? mergePayment(payment, await askPayment()) : payment;
}

const isReply = (data: unknown): data is ParseReceiptReply =>
  Array.isArray((data as Partial<ParseReceiptReply> | null)?.items);

const hasPayment = ({ amount, payee }: PaymentRead) => amount !== null || payee !== null;

async function readOnPhone(uri: string): Promise<PhotoReadResult> {
  try {
    const lines = await recognize(uri);
    const parse = parseOcrLines(withoutStatusBar(lines));
    const payment = readPaymentLines(lines);
    // Tested before the receipt, because the lines of a payment screen may parse into items too.
    if (looksLikePayment(lines, parse.items.length) && hasPayment(payment))
      return { kind: 'payment', payment };
    if (parse.items.length > 0) return { kind: 'receipt', read: phoneRead(lines, parse) };
    // Without items, an amount is enough for a payment even if the lines don't look like one; a
    // payee alone is not.
    return payment.amount === null ? { kind: 'nothing' } : { kind: 'payment', payment };
  } catch (error) {
    // `readPhoto` doesn't catch what fails here, so recognition and parsing errors must both end
    // as a result.
    return { kind: isModelPending(error) ? 'not-ready' : 'nothing' };
  }
}

/**
 * `printedTotal` stays null when no total was read, while the snapshot falls back to the sum of
 * the items. Its lines still include the status bar.
 */
function phoneRead(lines: readonly OcrLine[], parse: ReceiptParse): ReceiptRead {
  const merchant = parse.merchant ?? 'Groceries';
  return {
    kind: 'items',
    items: parse.items,
    merchant,
    printedTotal: parse.total,
    cashOut: parse.cashOut,
    moment: guardMoment(parse.purchaseDate, parse.purchaseTime),
    snapshot: {
      source: 'device',
      lines,
      merchant,
      total: parse.total ?? parse.itemsTotal,
      items: namedPrices(parse),
      warning: parse.balanced ? null : (parse.warnings[0] ?? null),
    },
  };
}

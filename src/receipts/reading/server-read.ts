/** Makes a receipt of what the backend's reader answers, and asks a second reader when it doesn't add up. */
import { toCents, toDollars } from '@/money/money';
import { guardMoment, type PurchaseMoment } from '@/money/purchase-moment';
import { cleanMeasure } from '../lines/measures';
import {
  type FirstRead,
  LINE_KINDS,
  type OcrLine,
  type ReceiptParse,
  type ReceiptRead,
  type ScanSnapshot,
} from '../records';
import { mismatch } from './normalize-rows';
import {
  coversItems,
  extractPurchaseMoment,
  normalizeRows,
  parseOcrLines,
  resolveMerchant,
} from './parse-ocr-lines';
import { money, withClearAmounts } from './row-text';

type Item = {
  name?: unknown;
  price?: unknown;
  kind?: unknown;
  quantity?: unknown;
  unit_price?: unknown;
  unit?: unknown;
};

/** The answer of the reading function. Everything may be missing, and what has the wrong type counts as missing. */
export type ParseReceiptReply = {
  configured?: unknown;
  items: readonly (Item | null)[];
  total?: unknown;
  lines?: unknown;
  date_lines?: unknown;
  cash_out?: unknown;
  merchant?: unknown;
  source?: unknown;
};

/** What the second reader is told of the first read. */
export type FirstReadSummary = { itemCount: number; itemsTotal: number; printedTotal: number };
export type AskAgain = (firstRead: FirstReadSummary) => Promise<ParseReceiptReply | null>;

type ServerReadState = {
  parsed: ReceiptParse | null;
  total: number | null;
  cashOut: number | null;
  source: 'claude' | 'textract';
  moment: PurchaseMoment;
  firstRead?: FirstRead;
  merchantOverride: string | null;
};

/** The text lines that the reader saw. */
export const serverLines = ({ lines }: Pick<ParseReceiptReply, 'lines'>): OcrLine[] =>
  Array.isArray(lines)
    ? lines.flatMap((line) => {
        const { text, frame } = line ?? {};
        return text && typeof text === 'string'
          ? [{ text: withClearAmounts(text), ...(frame ? { frame } : {}) }]
          : [];
      })
    : [];

/** The first read at once, and a better one later when that is worth asking for. */
export function startServerRead(
  reply: ParseReceiptReply,
  askAgain: AskAgain,
): { first: ReceiptRead | null; later: Promise<ReceiptRead> | null } {
  const lines = serverLines(reply);
  const state = firstState(reply, lines);
  const first = receiptOf(state, reply, lines);
  const { source, parsed, total } = state;
  if (!first || total === null || !needsSecondOpinion({ source, parsed, printed: total, lines })) {
    return { first, later: null };
  }
  const later = secondOpinion(state, total, reply, askAgain)
    .then((better) => receiptOf(better, reply, lines) ?? first)
    .catch(() => first);
  return { first, later };
}

// --- First read ---

function firstState(reply: ParseReceiptReply, lines: readonly OcrLine[]): ServerReadState {
  const given = numberOf(reply.total);
  const read = lines.length > 0 ? parseOcrLines(lines, given === null ? null : toCents(given)) : null;
  const printed = given ?? read?.total ?? null;
  const parsed = chooseParse(parseRows(reply, printed), read, printed);
  // Lines that agree with a total on the receipt prove it.
  const isProven = !!parsed?.items.length && parsed.total !== null && same(parsed.total, parsed.itemsTotal);
  return {
    parsed,
    total: isProven ? parsed.total : (printed ?? parsed?.total ?? null),
    cashOut: positive(reply.cash_out),
    source: reply.source === 'claude' ? 'claude' : 'textract',
    moment: momentIn(reply, parsed),
    merchantOverride: null,
  };
}

/** The reader's own items against those that its text lines give: whichever explains the total. */
function chooseParse(
  rows: ReceiptParse | null,
  parsed: ReceiptParse | null,
  printed: number | null,
): ReceiptParse | null {
  const hasRows = !!rows && rows.items.length > 0;
  if ((hasRows && explains(rows, printed)) || !parsed?.items.length) return rows;
  if (!hasRows || explains(parsed, printed)) return parsed;
  const isNearer = distance(parsed, printed) < distance(rows, printed);
  return isNearer && coversItems(parsed.items, rows.items) ? parsed : rows;
}

/** Whether the lines come to the printed total, or to a total of the receipt's own. */
export const explains = ({ itemsTotal, total }: ReceiptParse, printed: number | null): boolean =>
  printed === null || same(printed, itemsTotal) || (total !== null && same(total, itemsTotal));

function parseRows({ items }: ParseReceiptReply, total: number | null): ReceiptParse | null {
  const rows = items.flatMap((item) => {
    const price = numberOf(item?.price);
    return item && price !== null && typeof item.name === 'string' && item.name
      ? [{ ...item, text: `${item.name} ${price.toFixed(2)}` }]
      : [];
  });
  if (rows.length === 0) return null;
  return normalizeRows(
    rows.map(({ text }) => text),
    total === null ? null : toCents(total),
    rows.map(({ kind }) => LINE_KINDS.find((known) => known === kind) ?? null),
    rows.map(({ quantity, unit_price, unit }) =>
      cleanMeasure({
        quantity: numberOf(quantity),
        unitPrice: numberOf(unit_price),
        unit: typeof unit === 'string' ? unit : null,
      }),
    ),
  );
}

function momentIn(reply: ParseReceiptReply, parsed: ReceiptParse | null): PurchaseMoment {
  const moment = guardMoment(parsed?.purchaseDate, parsed?.purchaseTime);
  if (moment.date) return moment;
  const dateLines = Array.isArray(reply.date_lines) ? reply.date_lines.map((line) => String(line ?? '')) : [];
  const texts = Array.isArray(reply.lines) ? serverLines(reply).map(({ text }) => text) : dateLines;
  const { purchaseDate, purchaseTime } = extractPurchaseMoment(texts);
  return guardMoment(purchaseDate, purchaseTime);
}

function receiptOf(
  { parsed, total, cashOut, source, moment, firstRead, merchantOverride }: ServerReadState,
  reply: ParseReceiptReply,
  lines: readonly OcrLine[],
): ReceiptRead | null {
  const hint = merchantOverride ?? textOf(reply.merchant) ?? (parsed?.items.length ? parsed.merchant : null);
  const texts = lines.map(({ text }) => text);
  const merchant = resolveMerchant(texts, hint).name ?? 'Receipt';
  const snapshot: ScanSnapshot = {
    source,
    lines,
    merchant,
    total,
    items: namedPrices(parsed),
    warning: null,
    ...(firstRead ? { firstRead } : {}),
  };
  if (!parsed?.items.length)
    return total === null ? null : { kind: 'total', merchant, total, moment, snapshot };
  return {
    kind: 'items',
    items: parsed.items,
    merchant,
    printedTotal: total,
    cashOut: cashOut ?? parsed.cashOut,
    moment,
    snapshot: { ...snapshot, warning: mismatchOf(parsed, total) },
  };
}

const mismatchOf = (parsed: ReceiptParse, total: number | null): string | null =>
  total === null || same(total, parsed.itemsTotal) ? null : mismatch(parsed.itemsTotal, total);

export const namedPrices = (parsed: ReceiptParse | null): FirstRead['items'] =>
  (parsed?.items ?? []).filter(({ voided }) => !voided).map(({ name, price }) => ({ name, price }));

// --- Second opinion ---

/** Another reader is slow and dear: it is asked only when the first one left a total unexplained. */
export function needsSecondOpinion({
  source,
  parsed,
  printed,
  lines,
}: {
  source: string;
  parsed: ReceiptParse | null;
  printed: number | null;
  lines: readonly OcrLine[];
}): boolean {
  if (source !== 'textract' || printed === null) return false;
  return parsed?.items.length ? !explains(parsed, printed) : looksItemised(lines, printed);
}

const TAX_WORD = /\b(?:gst|tax|vat)\b/i;
const AMOUNT = /(?<![\d.,:/])(?:\d{1,3}(?:[.,]\d{3})+|\d{1,6})[.,]\d{2}(?!\d|[.,]\d)/g;

/** Whether the lines hold prices besides the total. */
export function looksItemised(lines: readonly OcrLine[], printed: number): boolean {
  const amounts = lines
    .filter(({ text }) => !TAX_WORD.test(text))
    .flatMap(({ text }) => text.match(AMOUNT) ?? [])
    .map(money)
    .filter((cents) => cents > 0 && cents !== toCents(printed));
  return new Set(amounts).size >= 3;
}

async function secondOpinion(
  state: ServerReadState,
  printed: number,
  reply: ParseReceiptReply,
  askAgain: AskAgain,
): Promise<ServerReadState> {
  const { parsed } = state;
  const items = namedPrices(parsed);
  const itemsTotal = toDollars(toCents(parsed?.itemsTotal ?? 0));
  const second = await askAgain({ itemCount: items.length, itemsTotal, printedTotal: printed });
  if (!Array.isArray(second?.items)) return state;

  const secondTotal = numberOf(second.total) ?? printed;
  const secondParse = parseRows(second, secondTotal);
  const pick = secondOpinionPick({ first: parsed, second: secondParse, secondTotal, printed });
  if (pick === 'keep') return state;
  return {
    parsed: secondParse,
    total: pick === 'exact' ? secondTotal : printed,
    cashOut: positive(second.cash_out),
    source: 'claude',
    moment: state.moment.date ? state.moment : momentIn(second, null),
    firstRead: {
      merchant: textOf(reply.merchant) ?? parsed?.merchant ?? 'Receipt',
      total: printed,
      items,
      warning: mismatch(itemsTotal, printed),
    },
    merchantOverride: textOf(second.merchant),
  };
}

export function secondOpinionPick({
  first,
  second,
  secondTotal,
  printed,
}: {
  first: ReceiptParse | null;
  second: ReceiptParse | null;
  secondTotal: number | null;
  printed: number | null;
}): 'keep' | 'exact' | 'nearer' {
  const firstCount = namedPrices(first).length;
  const secondCount = second?.items.length ?? 0;
  if (!second || !(secondCount >= 2 || (secondCount === 1 && firstCount === 1))) return 'keep';
  if (secondTotal !== null && same(secondTotal, second.itemsTotal)) return 'exact';
  const isNearer =
    !!first && firstCount > 0 && printed !== null && distance(second, printed) < distance(first, printed);
  return isNearer ? 'nearer' : 'keep';
}

const distance = ({ itemsTotal }: ReceiptParse, total: number | null): number =>
  Math.abs(toCents(itemsTotal) - toCents(total ?? 0));
const same = (a: number, b: number): boolean => toCents(a) === toCents(b);
const numberOf = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) ? value : null;
const positive = (value: unknown): number | null => {
  const number = numberOf(value);
  return number !== null && number > 0 ? number : null;
};
const textOf = (value: unknown): string | null => (typeof value === 'string' && value) || null;

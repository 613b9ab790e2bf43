/** Goes down the rows of a receipt and gives each its place: on a line, or among the printed amounts. */

import { changeLine, targetOf, voidTargetByName } from './change-lines';
import { type Modifier, modifier, productNamedLikeThat } from './classify-row';
import { isMeasure, joinRows, type Row } from './join-rows';
import { shopNameIn } from './letterhead';
import { extractPurchaseMoment } from './purchase-text';
import { agree, type PrintedAmounts } from './resolve-total';
import { cleanName, hasWord, trailingAmount, wordsOf } from './row-text';
import { AMOUNT_DUE, GIFT_CARD, namesSomething, PAID_AHEAD, REFUND, TAX_IN_TOTAL } from './row-words';
import { currentCents, isProduct, sumOf, type WorkLine, workLine } from './work-lines';

/** The difference that a till may round away. */
export const AUTO_ROUND_CENTS = 4;

export type Bill = PrintedAmounts & {
  lines: WorkLine[];
  warnings: string[];
  subtotalCents: number | null;
  /** The first name of all, which is often the shop's. */
  heading: string | null;
  roundingSeen: boolean;
  /** The last total to which the lines above it come. */
  explainedCents: number | null;
};

type Reading = Bill & {
  hasSubtotal: boolean;
  /** A total stands above, and no product since. */
  afterTotal: boolean;
  /** The last sum of all kinds, with how many lines stand above it. */
  lastSum: { cents: number; count: number };
  /** Modifiers before any product that they could be about. */
  waiting: Modifier[];
  /** How many lines stand above that total, and above the last of all that can be nothing else. */
  explainedCount: number;
  totalledCount: number;
};

export function readBill(printedRows: readonly Row[]): Bill {
  const rows = joinRows(printedRows);
  const bill: Reading = {
    lines: [],
    warnings: [],
    totals: [],
    tenders: [],
    due: [],
    all: [],
    others: [],
    cashOutCents: 0,
    subtotalCents: null,
    heading: null,
    roundingSeen: rows.some(({ read }) => read.kind === 'rounding-label'),
    hasSubtotal: rows.some(({ read }) => read.kind === 'subtotal'),
    afterTotal: false,
    lastSum: { cents: 0, count: 0 },
    waiting: [],
    explainedCents: null,
    explainedCount: 0,
    totalledCount: 0,
  };
  for (const row of rows) place(bill, row);
  for (const row of bill.waiting) addUnplaced(bill, row);
  // Some tills call their only sum a subtotal.
  const { totals, due, tenders, subtotalCents, lastSum, lines } = bill;
  const isOnlySum = totals.length + due.length === 0 && tenders.length > 0 && lines.length === lastSum.count;
  if (isOnlySum && subtotalCents !== null) totals.push(subtotalCents);
  return { ...bill, lines: linesOfBill(bill) };
}

function place(bill: Reading, { text, read, given, measure }: Row): void {
  switch (read.kind) {
    case 'skip':
      bill.others.push(trailingAmount(text)?.cents ?? 0);
      if (bill.lines.length === 0) bill.heading ??= shopNameIn(text);
      break;
    case 'bare':
      if (bill.lines.length === 0) bill.heading ??= shopNameIn(text);
      break;
    case 'rounding-label':
      break;
    case 'cashout':
      bill.cashOutCents += read.cents;
      break;
    case 'subtotal':
      dropRepeatedSums(bill, read.cents);
      takeReducedTotal(bill, read.cents);
      bill.subtotalCents = read.cents;
      bill.all.push(read.cents);
      bill.afterTotal = true;
      break;
    case 'total':
      bill.afterTotal = true;
      if (TAX_IN_TOTAL.test(text)) {
        bill.others.push(read.cents);
        break;
      }
      dropRepeatedSums(bill, read.cents);
      if (!takeReducedTotal(bill, read.cents)) bill.totals.push(read.cents);
      bill.all.push(read.cents);
      if (!productNamedLikeThat(text)) bill.totalledCount = bill.lines.length;
      if (sumOf(bill.lines) === read.cents) {
        bill.explainedCents = read.cents;
        bill.explainedCount = bill.lines.length;
      }
      break;
    case 'tender':
      // Above all totals it is bought, not paid with.
      if (GIFT_CARD.test(text) && bill.all.length === 0) {
        bill.lines.push(workLine('product', wordsOf(text), read.cents));
        break;
      }
      bill.tenders.push(read.cents);
      bill.all.push(read.cents);
      if (AMOUNT_DUE.test(text)) {
        bill.due.push(read.cents);
        dropRepeatedSums(bill, read.cents);
        takeReducedTotal(bill, read.cents);
      }
      // Some tills print no other total.
      if (bill.totals.length === 0 && sumOf(bill.lines) === read.cents)
        bill.totalledCount = bill.lines.length;
      break;
    case 'line': {
      const { line, name, cents, signed } = read;
      const isAboutProduct = line === 'bill_discount' && !given && bill.hasSubtotal && !bill.afterTotal;
      if (isAboutProduct)
        change(bill, modifier('discount', text, { cents, negative: true }, { descriptor: name }));
      else bill.lines.push(workLine(line, name, cents, signed));
      if (line === 'round_off') bill.roundingSeen = true;
      break;
    }
    case 'item': {
      const { name, cents, signed } = read;
      if (isChange(bill, cents)) break;
      if (/^items?\b/i.test(name) && cents === sumOf(bill.lines)) {
        place(bill, { text, read: { kind: 'subtotal', cents } });
        break;
      }
      const { quantity, unitCents, unit } = read.quantity === null && measure ? measure : read;
      bill.lines.push({ ...workLine('product', name, cents, signed), quantity, unitCents, unit });
      for (const row of bill.waiting.splice(0)) change(bill, row);
      bill.afterTotal = false;
      break;
    }
    case 'modifier': {
      const line = lineOfItsOwn(bill, read);
      if (line?.line === 'round_off') bill.roundingSeen = true;
      if (line) bill.lines.push(line);
      else if (!isSaidOfPayment(bill, read)) change(bill, read);
    }
  }
}

/**
 * Lines that come to more than a total may say some of it twice: all of it first of all, in large digits, or what the lines
 * above come to, as "FOOD 82.00" and "DRINKS 43.00" do above "SERVICE 12.50" and "TOTAL 137.50".
 */
function dropRepeatedSums(bill: Reading, cents: number): void {
  const { lines, heading, explainedCents } = bill;
  const excess = sumOf(lines) - cents;
  // What stands below a total is looked at in the end.
  if (excess <= 0 || explainedCents === cents) return;
  const from = lines.findIndex((_, index) => index > 0 && sumOf(lines.slice(0, index)) === excess);
  const [first] = lines;
  if (!first || from < 0) return;
  const isDated = extractPurchaseMoment([first.name]).purchaseDate !== null;
  // Of two, the second may be a total whose word was misread.
  if (from === 1 && excess === cents && (lines.length > 2 || heading === null || isDated)) {
    lines.shift();
    bill.heading ??= isDated ? null : first.name;
    return;
  }
  const count =
    lines.slice(from).findIndex((_, at) => sumOf(lines.slice(from, from + at + 1)) === excess) + 1;
  if (count > 1 || from + count < lines.length) lines.splice(from, count);
}

/** "TOTAL 145.00", "MEMBER -14.50" and "BALANCE 130.50": the last one is the total, also where a price was misread. */
function takeReducedTotal(bill: Reading, cents: number): boolean {
  const { lines, lastSum, totals } = bill;
  const takenOff = sumOf(lines.slice(lastSum.count));
  const isReduced = takenOff < 0 && lastSum.cents + takenOff === cents;
  if (isReduced) bill.totals = [...totals.filter((total) => total !== lastSum.cents), cents];
  bill.lastSum = { cents, count: lines.length };
  return isReduced;
}

/** What comes back of the cash, in whatever language. */
const isChange = ({ explainedCents, tenders }: Reading, cents: number): boolean =>
  explainedCents !== null && tenders.includes(explainedCents + cents);

function change(bill: Reading, row: Modifier): void {
  const target = targetOf(bill.lines, row);
  const warning = target ? changeLine(bill.lines, target, row) : null;
  if (!target) bill.waiting.push(row);
  if (warning) bill.warnings.push(warning);
}

/** Below a total, what has no amount changes nothing, and a deposit only tells how an explained one was paid. */
const isSaidOfPayment = (bill: Reading, row: Modifier): boolean =>
  row.adjustment === 'deposit' && row.cents
    ? bill.totals.includes(sumOf(bill.lines))
    : bill.afterTotal && !row.cents && !isMeasure(row) && row.adjustment !== 'void';

/** The line of what is taken off the bill as a whole; null for a row that is about a product. */
function lineOfItsOwn(bill: Reading, row: Modifier): WorkLine | null {
  const { lines, afterTotal } = bill;
  const { adjustment, cents, descriptor, multibuy, label } = row;
  if (!cents || multibuy || isMeasure(row)) return null;
  const words = wordsOf(label);
  const discount = () => workLine('bill_discount', hasWord(words) ? words : 'Discount', -Math.abs(cents));
  switch (adjustment) {
    case 'void': {
      if (!REFUND.test(words) || !namesSomething(descriptor)) return null;
      const bought = voidTargetByName(lines, descriptor, Math.abs(cents));
      const isTicket = bought && REFUND.test(bought.name);
      if (bought && !isTicket && currentCents(bought) === Math.abs(cents)) return null;
      // It was bought another day, or is a ticket there and back.
      return workLine(cents < 0 ? 'bill_discount' : 'product', words, cents);
    }
    case 'deposit':
      return (cents < 0 || PAID_AHEAD.test(words)) && !isSaidOfPayment(bill, row) ? discount() : null;
    default: {
      const size = Math.abs(cents);
      if (cents < 0 && !hasWord(words) && size <= AUTO_ROUND_CENTS)
        return workLine('round_off', 'Round off', cents);
      const target = targetOf(lines, row);
      // Nothing is sold for less than nothing: "REWARDS -10.00" after a bag for 0.15 is about the bill.
      const isTooMuch = lines.length > 1 && !!target && size > currentCents(target);
      const isAboutBill = isTooMuch || isPartOfBill(lines, words, size);
      return isAboutBill || afterTotal ? discount() : null;
    }
  }
}

/**
 * "Discount 10% -5.50" after lines that come to 55.00 is about all of them, and not about the last one. The number is not
 * compared: text recognition makes "16%" or "108" of it.
 */
function isPartOfBill(lines: readonly WorkLine[], words: string, size: number): boolean {
  const twentieth = sumOf(lines) / 20;
  const parts = Math.max(1, Math.round(size / twentieth));
  return lines.length > 1 && /\d/.test(words) && Math.abs(parts * twentieth - size) <= 1;
}

function addUnplaced(bill: Reading, row: Modifier): void {
  if (!row.cents) return;
  const size = Math.abs(row.cents);
  const name = cleanName(row.descriptor) || cleanName(row.label) || 'Adjustment';
  const isPrice = row.adjustment === 'deposit' || isMeasure(row);
  bill.lines.push(workLine('product', name, isPrice ? size : -size));
}

/**
 * Below a total, gift cards, change, taxes by rate and the card's slip may look like products. They are lines only where
 * another total or payment counts them, or where nothing stands above it.
 */
function linesOfBill(bill: Reading): WorkLine[] {
  const { lines, explainedCents, explainedCount, totalledCount, totals, tenders } = bill;
  const cents = sumOf(lines);
  if ([...totals, ...tenders].some((amount) => agree(amount, cents))) return lines;
  // A larger one below belongs to a bill in parts, some of which can't be read.
  const goesOn = explainedCents === null || totals.some((amount) => amount > explainedCents);
  const count = goesOn ? totalledCount : explainedCount;
  const isBill = (line: WorkLine, at: number) => at < count || !isProduct(line);
  return lines.slice(0, count).some(isProduct) ? lines.filter(isBill) : lines;
}

/** Goes down the rows of a receipt and gives each its place: on a line, or among the printed sums. */
import { addSum, agree, type Bill, centsOf, type Sum } from './bill';
import { lineOnBill } from './bill-changes';
import { changeLine, targetOf, voidTargetByName } from './change-lines';
import { type BillLine, type Item, type Modifier, modifier, productNamedLikeThat } from './classify-row';
import { dropRepeatedSums, dropRowsBelow } from './false-lines';
import { isMeasure, joinRows, type Row } from './join-rows';
import { shopNameIn } from './letterhead';
import { cleanName, trailingAmount, wordsOf } from './row-text';
import {
  AMOUNT_DUE,
  BILL_CREDIT,
  CHANGE,
  GIFT_CARD,
  GRAND_TOTAL,
  REFUND,
  TAKEN_OFF,
  TAX_IN_TOTAL,
} from './row-words';
import { currentCents, sumOf, type WorkLine, workLine } from './work-lines';

type Reading = Bill & {
  hasSubtotal: boolean;
  /** A total stands above, and no product since. */
  afterTotal: boolean;
  /** Change was given, and what stands below is no part of the bill. */
  isPaid: boolean;
  /** Modifiers before any product that they could be about. */
  waiting: Modifier[];
};

export function readBill(printedRows: readonly Row[]): Bill {
  const rows = joinRows(printedRows);
  const bill: Reading = {
    lines: [],
    sums: [],
    others: [],
    cashOutCents: 0,
    heading: null,
    roundingSeen: rows.some(({ read }) => read.kind === 'rounding-label'),
    warnings: [],
    hasSubtotal: rows.some(({ read }) => read.kind === 'subtotal'),
    afterTotal: false,
    isPaid: false,
    waiting: [],
  };
  for (const row of rows) if (!bill.isPaid) place(bill, row);
  for (const row of bill.waiting) addUnplaced(bill, row);
  takeOnlySum(bill);
  dropRowsBelow(bill);
  return bill;
}

function place(bill: Reading, row: Row): void {
  const { text, read } = row;
  switch (read.kind) {
    case 'skip':
    case 'bare': {
      const amount = trailingAmount(text);
      if (amount && CHANGE.test(text) && takeChange(bill, amount.cents, true)) break;
      bill.others.push(amount?.cents ?? 0);
      if (bill.lines.length === 0) bill.heading ??= shopNameIn(text);
      break;
    }
    case 'rounding-label':
      break;
    case 'cashout':
      bill.cashOutCents += read.cents;
      break;
    case 'subtotal':
      placeSum(bill, 'subtotal', read.cents);
      break;
    case 'total':
      if (GRAND_TOTAL.test(text))
        for (const sum of bill.sums)
          if (sum.kind === 'total' && sum.cents > read.cents) sum.kind = 'subtotal';
      if (TAX_IN_TOTAL.test(text)) bill.others.push(read.cents);
      else placeSum(bill, 'total', read.cents);
      break;
    case 'tender': {
      // Above all totals a gift card is bought, and not paid with.
      const bought = GIFT_CARD.test(text) && bill.sums.length === 0 ? productNamedLikeThat(text) : null;
      if (bought) place(bill, { text, read: bought });
      else if (AMOUNT_DUE.test(text)) placeSum(bill, 'due', read.cents);
      else addSum(bill, 'payment', read.cents);
      break;
    }
    case 'line':
      placeBillLine(bill, row, read);
      break;
    case 'item':
      placeProduct(bill, row, read);
      break;
    case 'modifier':
      placeChange(bill, read);
      break;
  }
}

function placeSum(bill: Reading, kind: Sum['kind'], cents: number): void {
  const { lines, sums } = bill;
  dropRepeatedSums(bill, cents);
  // "TOTAL 145.00", "MEMBER -14.50" and "BALANCE 130.50": the last one is the total, also where a price was misread.
  const before = sums.findLast((sum) => sum.kind !== 'payment');
  const between = lines.slice(before?.lineCount);
  // Some tills print no minus.
  const unsigned = between.filter((line) => currentCents(line) > 0 && TAKEN_OFF.test(line.name));
  const takenOff = sumOf(between) - 2 * sumOf(unsigned);
  const isReduced = !!before && takenOff < 0 && before.cents + takenOff === cents;
  if (isReduced) {
    before.kind = 'subtotal';
    for (const line of unsigned) {
      line.line = 'bill_discount';
      line.baseCents *= -1;
    }
  }
  addSum(bill, isReduced ? 'total' : kind, cents);
  if (kind !== 'due') bill.afterTotal = true;
}

/**
 * What was given less the change is what was paid. Two of three things tell it: that money was given, a word for change,
 * and a total to which it comes.
 */
function takeChange(bill: Reading, cents: number, isNamed: boolean): boolean {
  const [given, total] = [...bill.sums].reverse();
  if (!given || cents >= given.cents) return false;
  const paid = given.cents - cents;
  const isPrinted = !!total && agree(total.cents, paid);
  if ([given.kind === 'payment', isNamed, isPrinted].filter(Boolean).length < 2) return false;
  given.kind = 'payment';
  given.cents = paid;
  bill.isPaid = true;
  return true;
}

/** Some tills call their only sum a subtotal. */
function takeOnlySum(bill: Reading): void {
  const last = bill.sums.findLast(({ kind }) => kind !== 'payment');
  const isOnlySum = last?.kind === 'subtotal' && centsOf(bill, 'total', 'due').length === 0;
  if (isOnlySum && last.lineCount === bill.lines.length) addSum(bill, 'total', last.cents);
}

function placeBillLine(bill: Reading, { text, given }: Row, { line, name, cents, signed }: BillLine): void {
  const isAboutProduct =
    line === 'bill_discount' && !given && bill.hasSubtotal && !bill.afterTotal && !BILL_CREDIT.test(name);
  if (isAboutProduct)
    change(bill, modifier('discount', text, { cents, negative: true }, { descriptor: name }));
  else bill.lines.push(workLine(line, name, cents, signed));
}

function placeProduct(bill: Reading, { measure }: Row, item: Item): void {
  const { name, cents, signed } = item;
  if (takeChange(bill, cents, false)) return;
  if (/^items?\b/i.test(name) && cents === sumOf(bill.lines)) {
    placeSum(bill, 'subtotal', cents);
    return;
  }
  const { quantity, unitCents, unit } = item.quantity === null && measure ? measure : item;
  bill.lines.push({ ...workLine('product', name, cents, signed), quantity, unitCents, unit });
  for (const row of bill.waiting.splice(0)) change(bill, row);
  bill.afterTotal = false;
}

function placeChange(bill: Reading, row: Modifier): void {
  // Below a total, a deposit only tells how it was paid, and what has no amount changes nothing.
  const isSaidOfPayment =
    row.adjustment === 'deposit' && row.cents
      ? centsOf(bill, 'total').includes(sumOf(bill.lines))
      : bill.afterTotal && !row.cents && !isMeasure(row) && !isVoidOf(bill.lines, row);
  if (isSaidOfPayment || isHeading(bill.lines, row)) return;
  const line = lineOnBill(bill.lines, row, bill.afterTotal);
  if (line) bill.lines.push(line);
  else change(bill, row);
}

/** "VOID" and "VOID MILK", but not "Refund or exchange within 30 days". */
const isVoidOf = (lines: readonly WorkLine[], { adjustment, descriptor }: Modifier): boolean =>
  adjustment === 'void' && (!descriptor || voidTargetByName(lines, descriptor, 0) !== undefined);

/** "REFUND" and "REFUND RECEIPT" say what the paper is. */
const isHeading = (lines: readonly WorkLine[], { adjustment, cents, descriptor, label }: Modifier): boolean =>
  adjustment === 'void' && !cents && REFUND.test(wordsOf(label)) && !voidTargetByName(lines, descriptor, 0);

function change(bill: Reading, row: Modifier): void {
  const target = targetOf(bill.lines, row);
  const warning = target ? changeLine(bill.lines, target, row) : null;
  if (!target) bill.waiting.push(row);
  if (warning) bill.warnings.push(warning);
}

function addUnplaced(bill: Reading, row: Modifier): void {
  if (!row.cents) return;
  const size = Math.abs(row.cents);
  const name = cleanName(row.descriptor) || cleanName(row.label) || 'Adjustment';
  const isPrice = row.adjustment === 'deposit' || isMeasure(row);
  bill.lines.push(workLine('product', name, isPrice ? size : -size));
}

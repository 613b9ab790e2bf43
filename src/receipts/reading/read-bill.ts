/** Goes down the rows of a receipt and gives each its place: on a line, or among the printed sums. */
import { addSum, type Bill, centsOf, explainedTotal, type Sum } from './bill';
import { lineOnBill } from './bill-changes';
import { changeLine, targetOf, voidTargetByName } from './change-lines';
import { type BillLine, type Item, type Modifier, modifier, productNamedLikeThat } from './classify-row';
import { dropRepeatedSums, dropRowsBelow } from './false-lines';
import { isMeasure, joinRows, type Row } from './join-rows';
import { shopNameIn } from './letterhead';
import { cleanName, trailingAmount } from './row-text';
import { AMOUNT_DUE, BILL_CREDIT, GIFT_CARD, TAX_IN_TOTAL } from './row-words';
import { sumOf, type WorkLine, workLine } from './work-lines';

type Reading = Bill & {
  hasSubtotal: boolean;
  /** A total stands above, and no product since. */
  afterTotal: boolean;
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
    waiting: [],
  };
  for (const row of rows) place(bill, row);
  for (const row of bill.waiting) addUnplaced(bill, row);
  takeOnlySum(bill);
  dropRowsBelow(bill);
  return bill;
}

function place(bill: Reading, row: Row): void {
  const { text, read } = row;
  switch (read.kind) {
    case 'skip':
    case 'bare':
      bill.others.push(trailingAmount(text)?.cents ?? 0);
      if (bill.lines.length === 0) bill.heading ??= shopNameIn(text);
      break;
    case 'rounding-label':
      break;
    case 'cashout':
      bill.cashOutCents += read.cents;
      break;
    case 'subtotal':
      placeSum(bill, 'subtotal', read.cents);
      break;
    case 'total':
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
  const takenOff = sumOf(lines.slice(before?.lineCount));
  const isReduced = !!before && takenOff < 0 && before.cents + takenOff === cents;
  if (isReduced) before.kind = 'subtotal';
  addSum(bill, isReduced ? 'total' : kind, cents);
  if (kind !== 'due') bill.afterTotal = true;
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
  const explained = explainedTotal(bill);
  // What comes back of the cash, in whatever language.
  if (explained && centsOf(bill, 'due', 'payment').includes(explained.cents + cents)) return;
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
  if (isSaidOfPayment) return;
  const line = lineOnBill(bill.lines, row, bill.afterTotal);
  if (line) bill.lines.push(line);
  else change(bill, row);
}

/** "VOID" and "VOID MILK", but not "Refund or exchange within 30 days". */
const isVoidOf = (lines: readonly WorkLine[], { adjustment, descriptor }: Modifier): boolean =>
  adjustment === 'void' && (!descriptor || voidTargetByName(lines, descriptor, 0) !== undefined);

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

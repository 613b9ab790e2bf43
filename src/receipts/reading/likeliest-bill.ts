/**
 * Words alone don't tell what every row is: "WELCOME MAT" and "COLGATE TOTAL" are products, "MEAL DEAL 12.00" may be one or
 * what it saves, and tax is part of the prices or comes on top. Where the likeliest reading doesn't add up, as few rows as
 * possible are read otherwise so that it does.
 */
import { addSum, agree, type Bill, centsOf, explainedTotal } from './bill';
import { classifyRow, productNamedLikeThat, type RowClass } from './classify-row';
import { isMeasure, type Row } from './join-rows';
import { withMisreadRow } from './misread-amounts';
import { readBill } from './read-bill';
import { spentOf } from './resolve-total';
import { trailingAmount, withAmount } from './row-text';
import { TAKEN_OFF } from './row-words';
import { subsetsBySize } from './subsets';
import { sumOf } from './work-lines';

/** Every one of them doubles the ways to read a receipt. */
const MAX_DOUBTFUL = 6;

export function likeliestBill(printedRows: readonly Row[], printedCents: number | null): Bill {
  const read = (rows: readonly Row[]) => {
    const bill = readBill(rows);
    if (printedCents !== null) addSum(bill, 'total', printedCents);
    return bill;
  };
  const likeliest = read(printedRows);
  if (addsUp(likeliest, agree)) return likeliest;
  const above = aboveTotal(printedRows);
  for (const rows of [...readOtherwise(printedRows, above), withMisreadRow(printedRows, above, likeliest)]) {
    const bill = read(rows);
    // So many ways come close to a total that only an exact one proves anything.
    if (addsUp(bill, Object.is)) return bill;
  }
  return likeliest;
}

/** The rows above the largest total, which some bills tell first of all, too. */
function aboveTotal(rows: readonly Row[]): readonly Row[] {
  const start = rows.findIndex(({ read }) => read.kind === 'item');
  let [end, largest] = [rows.length, 0];
  rows.forEach(({ text, read }, index) => {
    if (index < start || read.kind !== 'total' || read.cents <= largest || productNamedLikeThat(text)) return;
    [end, largest] = [index, read.cents];
  });
  return rows.slice(0, end);
}

/** The same rows with some of these read otherwise: the fewest first. */
function readOtherwise(rows: readonly Row[], among: readonly Row[]): Row[][] {
  const doubtful = among
    .flatMap((row) => {
      const read = withLostMinus(row) ?? (isDoubtful(row) ? productNamedLikeThat(row.text) : null);
      return read ? [{ row, read }] : [];
    })
    .slice(0, MAX_DOUBTFUL);
  return subsetsBySize(doubtful)
    .slice(1)
    .map((subset) => {
      const changed = new Map(subset.map(({ row, read }) => [row, read]));
      return rows.map((row) => ({ ...row, read: changed.get(row) ?? row.read }));
    });
}

function withLostMinus({ text, read }: Row): RowClass | null {
  const amount = trailingAmount(text);
  return amount && read.kind === 'item' && TAKEN_OFF.test(text)
    ? classifyRow(withAmount(text, amount.length, -amount.cents))
    : null;
}

const isDoubtful = ({ read, given }: Row): boolean =>
  read.kind === 'modifier'
    ? !isMeasure(read) && !read.negative
    : !given && ['skip', 'total', 'tender'].includes(read.kind);

function addsUp(bill: Bill, fits: (a: number, b: number) => boolean): boolean {
  const totals = centsOf(bill, 'total');
  const explained = explainedTotal(bill);
  if (explained) return totals.every((total) => total <= explained.cents);
  const cents = sumOf(bill.lines);
  const roundedCents = sumOf(bill.lines.filter(({ line }) => line === 'round_off'));
  const printed = totals.length > 0 ? spentOf(bill, 'total') : spentOf(bill, 'due', 'payment');
  return printed.some((total) => fits(total, cents) || fits(total, cents - roundedCents));
}

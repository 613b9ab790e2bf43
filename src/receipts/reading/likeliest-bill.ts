/**
 * Words alone don't tell what every row is: "WELCOME MAT" and "COLGATE TOTAL" are products, "MEAL DEAL 12.00" may be one or
 * what it saves, and tax is part of the prices or comes on top. Where the likeliest reading doesn't add up, as few rows as
 * possible are read otherwise so that it does.
 */
import { productNamedLikeThat, type RowClass } from './classify-row';
import { isMeasure, type Row } from './join-rows';
import { withMisreadPrice } from './misread-price';
import { type Bill, readBill } from './read-bill';
import { agree, lessCashOut } from './resolve-total';
import { TAKEN_OFF } from './row-words';
import { subsetsBySize } from './subsets';
import { sumOf } from './work-lines';

/** Every one of them doubles the ways to read a receipt. */
const MAX_DOUBTFUL = 6;

export function likeliestBill(rows: readonly Row[], printedCents: number | null): Bill {
  const read = (other: readonly Row[]) => withTotal(readBill(other), printedCents);
  const likeliest = read(rows);
  // Some bills tell their total first of all.
  const start = rows.findIndex(({ read }) => read.kind === 'item');
  const end = rows.findIndex(
    ({ text, read }, index) => index > start && read.kind === 'total' && !productNamedLikeThat(text),
  );
  /** Reads some of these rows otherwise. */
  const readOtherwise = (among: readonly Row[], isRight: (bill: Bill) => boolean): Bill | null => {
    const doubtful = among
      .flatMap((row) => {
        const otherwise = withLostMinus(row) ?? (isDoubtful(row) ? productNamedLikeThat(row.text) : null);
        return otherwise ? [{ row, otherwise }] : [];
      })
      .slice(0, MAX_DOUBTFUL);
    for (const subset of subsetsBySize(doubtful).slice(1)) {
      const changed = new Map(subset.map(({ row, otherwise }) => [row, otherwise]));
      const bill = read(rows.map((row) => ({ ...row, read: changed.get(row) ?? row.read })));
      if (isRight(bill)) return bill;
    }
    return null;
  };
  // So many ways come close to a total that only an exact one proves anything.
  const isExact = (bill: Bill) => addsUp(bill, Object.is);
  if (!addsUp(likeliest, agree)) {
    const upToTotal = rows.slice(0, end < 0 ? undefined : end);
    const otherwise = readOtherwise(upToTotal, isExact);
    if (otherwise) return otherwise;
    const mended = read(withMisreadPrice(rows, upToTotal, likeliest));
    return isExact(mended) ? mended : likeliest;
  }
  // "TOTAL 1,540.00", "VAT 7% 107.80" and "GRAND TOTAL 1,647.80"
  const { explainedCents, totals } = likeliest;
  const largest = Math.max(...totals);
  if (explainedCents === null || explainedCents >= largest) return likeliest;
  const explained = rows.findIndex(({ read }) => read.kind === 'total' && read.cents === explainedCents);
  const goesOn = ({ lines }: Bill) => sumOf(lines) === largest;
  return readOtherwise(rows.slice(explained + 1), goesOn) ?? likeliest;
}

const withLostMinus = ({ read }: Row): RowClass | null =>
  read.kind === 'item' && TAKEN_OFF.test(read.name)
    ? { kind: 'line', line: 'bill_discount', name: read.name, cents: -read.cents, signed: read.signed }
    : null;

function isDoubtful({ read, given }: Row): boolean {
  if (read.kind === 'modifier')
    return !isMeasure(read) && read.adjustment !== 'void' && !read.negative && !read.multibuy;
  return !given && ['skip', 'total', 'tender'].includes(read.kind);
}

const withTotal = (bill: Bill, cents: number | null): Bill =>
  cents === null ? bill : { ...bill, totals: [...bill.totals, cents], all: [...bill.all, cents] };

function addsUp(
  { lines, totals, tenders, cashOutCents, explainedCents }: Bill,
  fits: (a: number, b: number) => boolean,
): boolean {
  if (explainedCents !== null && explainedCents === Math.max(...totals)) return true;
  const cents = sumOf(lines);
  const roundedCents = sumOf(lines.filter(({ line }) => line === 'round_off'));
  const printed = lessCashOut(totals.length > 0 ? totals : tenders, cashOutCents);
  return printed.some((total) => fits(total, cents) || fits(total, cents - roundedCents));
}

/** A table in which people type exact amounts: a row once typed into is locked, the others share what is left. */
import { allocate } from './split';

/** Divides cents among the free rows, given their weights and their places in the table. */
export type SpreadRows = (cents: number, weights: number[], rows: number[]) => readonly number[];

/** The most that a row can hold beside the locked ones. */
export function sliderLimit(
  rows: readonly number[],
  index: number,
  locked: readonly boolean[],
  total: number,
): number {
  const taken = rows.reduce((sum, cents, row) => (locked[row] && row !== index ? sum + cents : sum), 0);
  return Math.max(0, total - taken);
}

/** The table after typing into a row. With nobody free to take the rest, the typed amount stands as it is. */
export function rebalanceShares(
  rows: readonly number[],
  index: number,
  typedCents: number,
  locked: readonly boolean[],
  total: number,
  spread: SpreadRows = (cents, weights) => allocate(cents, weights),
): number[] {
  const room = sliderLimit(rows, index, locked, total);
  const typed = Math.max(0, Math.round(typedCents));
  const free = rows.flatMap((_, row) => (row !== index && !locked[row] ? [row] : []));
  const result = [...rows];
  if (free.length === 0) {
    result[index] = typed;
    return result;
  }
  const value = Math.min(typed, room);
  result[index] = value;
  return shareAmong(result, free, room - value, spread);
}

/** The table with these cents divided among the free rows as they stand; equally where none has anything. */
export function shareAmong(
  rows: readonly number[],
  free: readonly number[],
  cents: number,
  spread: SpreadRows,
): number[] {
  const current = free.map((row) => rows[row] ?? 0);
  const weights = current.some((own) => own > 0) ? current : free.map(() => 1);
  const shares = spread(cents, weights, [...free]);
  const result = [...rows];
  free.forEach((row, place) => {
    result[row] = shares[place] ?? 0;
  });
  return result;
}

/** The table is ready when everybody has something and the rows add up to the total. */
export function splitRemainder(
  total: number,
  rows: readonly number[],
): { leftCents: number; ready: boolean } {
  const leftCents = rows.reduce((left, cents) => left - cents, total);
  const ready = total > 0 && rows.length > 0 && leftCents === 0 && rows.every((cents) => cents > 0);
  return { leftCents, ready };
}

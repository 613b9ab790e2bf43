/** What is known of a receipt while it is read: its lines, and the sums printed below them. */
import { sumOf, type WorkLine } from './work-lines';

/** What some lines come to, what is asked for, or how it was paid. */
export type Sum = {
  kind: 'subtotal' | 'total' | 'due' | 'payment';
  cents: number;
  /** How many lines stand above it. */
  lineCount: number;
  /** They come to it. */
  isExplained: boolean;
};

export type Bill = {
  lines: WorkLine[];
  /** In the order of the receipt. */
  sums: Sum[];
  /** Amounts of rows that are no lines: taxes and the like, which may be part of the total. */
  others: number[];
  cashOutCents: number;
  /** The first name of all, which is often the shop's. */
  heading: string | null;
  roundingSeen: boolean;
  warnings: string[];
};

export const addSum = ({ lines, sums }: Bill, kind: Sum['kind'], cents: number): void =>
  void sums.push({ kind, cents, lineCount: lines.length, isExplained: sumOf(lines) === cents });

export const centsOf = ({ sums }: Bill, ...kinds: Sum['kind'][]): number[] =>
  sums.filter(({ kind }) => kinds.includes(kind)).map(({ cents }) => cents);

/** The last total or payment to which the lines above it come. */
export const explainedTotal = ({ sums }: Bill): Sum | undefined =>
  sums.findLast(({ kind, isExplained }) => isExplained && kind !== 'subtotal');

/** Amounts that differ by no more say the same. */
const MATCH_TOLERANCE_CENTS = 5;

export const agree = (a: number, b: number): boolean => Math.abs(a - b) <= MATCH_TOLERANCE_CENTS;

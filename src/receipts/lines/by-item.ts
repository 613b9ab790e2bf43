/** The money of an expense that is split by its receipt's lines. */
import { toCents } from '@/money/money';
import { itemsToSplitInput, receiptSplit } from '@/money/receipt-shares';
import type { PhotoFill, ReceiptParseItem } from '../records';
import { assigneesOf, isDeleted, type MoneyLine } from './line-state';
import {
  itemisedSave,
  moneyLineOf,
  type ReceiptLine,
  type ReviewSummary,
  reviewItemName,
  reviewSummary,
  type SavedLine,
} from './receipt-line';

/** How far the lines may be from the printed total and still explain it. */
const TOLERANCE_CENTS = 5;

export const linesFromRead = (lines: readonly ReceiptParseItem[], nextUid: () => number): ReceiptLine[] =>
  lines.map((line) => ({ ...line, uid: nextUid(), state: line.voided ? 'deleted' : 'shared' }));

/** What the receipt says was spent. Cash handed out at the till is no spending. */
function amountFromRead({ kind, lines, amountCents, printedCents, cashOutCents }: PhotoFill): number | null {
  if (kind !== 'receipt' || !lines) return amountCents;
  const linesCents = centsOf(lines.filter(({ voided }) => !voided));
  if (printedCents === null) return linesCents > 0 ? linesCents : null;
  const spent = printedCents - (cashOutCents ?? 0);
  return spent > 0 && Math.abs(spent - linesCents) <= TOLERANCE_CENTS ? spent : printedCents;
}

type FillStart = { amountCents: number | null; lines: readonly ReceiptParseItem[] };

/** The amount and the lines that a read gives to an expense. */
export function houseStart(fill: PhotoFill | null | undefined): FillStart {
  if (!fill) return { amountCents: null, lines: [] };
  const lines = fill.kind === 'receipt' ? (fill.lines ?? []) : [];
  return { amountCents: amountFromRead(fill), lines: lines.some(({ voided }) => !voided) ? lines : [] };
}

export type ByItemPreview = {
  /** All lines that were not removed. */
  lineCents: number;
  /** What no line explains; below 0 when the lines come to more than the total. */
  restCents: number;
  overCents: number | null;
  /** Null while the lines come to more than the total. */
  summary: ReviewSummary | null;
  /** Where the rest stands among the lines of the summary. */
  restLine: number | null;
};

export function byItemPreview(
  totalCents: number,
  lines: readonly ReceiptLine[],
  sharerIds: readonly string[],
): ByItemPreview {
  const total = Number.isFinite(totalCents) ? Math.max(0, totalCents) : 0;
  const lineCents = centsOf(lines.filter(({ state }) => !isDeleted(state)));
  const restCents = total - lineCents;
  const rest: MoneyLine[] = restCents > 0 ? [{ priceCents: restCents, state: 'shared', quantity: null }] : [];
  const isOver = restCents < 0;
  const summary = isOver ? null : reviewSummary([...lines.map(moneyLineOf), ...rest], sharerIds);
  return {
    lineCents,
    restCents,
    overCents: isOver ? -restCents : null,
    summary,
    restLine: restCents > 0 ? lines.length : null,
  };
}

type ByItemExpense = {
  totalCents: number;
  lines: readonly ReceiptLine[];
  participantIds: readonly string[];
  payerId: string;
};

/** The lines and everybody's cents as the expense keeps them. */
export function byItemSave({ totalCents, lines, participantIds, payerId }: ByItemExpense): {
  items: SavedLine[];
  splits: Map<string, number>;
} {
  const items = itemisedSave(lines.map((line) => ({ ...line, name: reviewItemName(line) })));
  return { items, splits: receiptSplit(totalCents, itemsToSplitInput(items), participantIds, payerId) };
}

/** Whether there is work in the lines that leaving would lose. */
const byItemTouched = (lines: readonly ReceiptLine[]): boolean =>
  lines.some(
    ({ added, edited, state, name }) => added || edited || assigneesOf(state).length > 0 || name.trim(),
  );

export const hasUnsavedInput = (form: {
  saved: boolean;
  description: string;
  /** As typed. */
  amount: string;
  photo: unknown;
  lines: readonly ReceiptLine[];
}): boolean =>
  !form.saved &&
  (!!form.description.trim() || !!form.amount.trim() || !!form.photo || byItemTouched(form.lines));

const centsOf = (lines: readonly { price: number }[]) =>
  lines.reduce((total, { price }) => total + toCents(price), 0);

import type { ExpenseRecord, SettlementRecord } from '@/core/records';
import {
  type ExpenseFilter,
  type FeedEmptyState,
  feedEmptyState,
  isFilterEmpty,
  matchesFilter,
} from '@/money/expense-filter';
import { type FeedRow, feedRows } from '@/money/expense-sort';
import { formatCents, toCents } from '@/money/money';
import { settledSectionLabel } from '@/money/settle-labels';
import { feedSections, settledSectionOpen } from '@/money/settle-periods';

export type FeedItem =
  | { kind: 'row'; key: string; row: FeedRow; settled: boolean }
  | { kind: 'settled-toggle'; key: string; label: string; money: string; open: boolean };

type FeedInput = {
  /** What is loaded of the open period, and the expenses of the latest settle-up. */
  open: readonly ExpenseRecord[];
  settled: readonly ExpenseRecord[];
  settlement: Pick<SettlementRecord, 'status' | 'start_date' | 'end_date'> | null;
  /** More of the open period can be loaded. */
  more: boolean;
  /** Those of `open` and `settled` that pass the search. */
  searched: readonly ExpenseRecord[];
  searching: boolean;
  filter: ExpenseFilter;
  sort: string;
  /** Whether the user has folded the settled section out; null until they touch it. */
  settledChoice: boolean | null;
  currency: string;
};

export type Feed = {
  items: FeedItem[];
  empty: FeedEmptyState | null;
  /** The open expenses that pass search and filter. */
  shownOpen: ExpenseRecord[];
};

/** The feed as it reads: the open period, then the latest settle-up under a heading that folds. */
export function feedOf(input: FeedInput): Feed {
  const { open, settled, settlement, more, searched, filter, sort } = input;
  const filtering = input.searching || !isFilterEmpty(filter);
  const shown = isFilterEmpty(filter)
    ? searched
    : searched.filter((expense) => matchesFilter(expense, filter));
  const sections = feedSections(shown);
  const empty = feedEmptyState({
    all: open.length + settled.length,
    open: open.length,
    shown: shown.length,
    narrowed: filtering,
  });
  // Nobody knows yet whether something matches in what is still to be loaded.
  if (empty === 'no-matches' && more) return { items: [], empty: null, shownOpen: [] };

  const items: FeedItem[] = feedRows(sections.open, sort).map((row) => ({
    kind: 'row',
    key: row.expense.id,
    row,
    settled: false,
  }));
  if (settlement && sections.settled.length && !more) {
    const unfolded = settledSectionOpen({
      shown: sections.settled.length,
      choice: input.settledChoice,
      filtering,
      status: settlement.status,
    });
    const cents = sections.settled.reduce((sum, { amount }) => sum + toCents(amount), 0);
    items.push({
      kind: 'settled-toggle',
      key: 'settled-toggle',
      label: settledSectionLabel(settlement, sections.settled.length),
      money: formatCents(cents, input.currency),
      open: unfolded,
    });
    if (unfolded) {
      for (const row of feedRows(sections.settled, sort)) {
        items.push({ kind: 'row', key: `settled:${row.expense.id}`, row, settled: true });
      }
    }
  }
  return { items, empty, shownOpen: sections.open };
}

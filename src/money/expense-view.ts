/**
 * How the expense feed is narrowed and ordered, shared by the feed and the screen that changes it. Nothing of this
 * outlives the run of the app.
 */
import { createSignal } from '@/platform/signal';
import { EMPTY_FILTER, type ExpenseFilter, isFilterEmpty } from './expense-filter';
import { DEFAULT_SORT, type SortKey } from './expense-sort';
import type { ExpenseRecord } from './records';

/** What the feed has loaded, and what of it passes the current search. */
export type FilterPool = { all: readonly ExpenseRecord[]; searched: readonly ExpenseRecord[] };

const EMPTY_POOL: FilterPool = { all: [], searched: [] };

const filterChanged = createSignal();
const sortChanged = createSignal();
let filter = EMPTY_FILTER;
let pool = EMPTY_POOL;
let sort: SortKey = DEFAULT_SORT;
let scope: string | null = null;

/** Hears of changes of the filter and of the pool. */
export const subscribeToExpenseFilter = filterChanged.listen;
export const subscribeToExpenseSort = sortChanged.listen;

export function getExpenseFilter(): ExpenseFilter {
  return filter;
}

export function setExpenseFilter(next: Omit<ExpenseFilter, 'people'> & Partial<ExpenseFilter>): void {
  filter = { ...next, people: next.people ?? [] };
  filterChanged.raise();
}

/** Forgets filter and pool; the sort stays. */
export function clearFilters(): void {
  filter = EMPTY_FILTER;
  pool = EMPTY_POOL;
  filterChanged.raise();
}

export function resetFilterAndSort(): void {
  setExpenseFilter(EMPTY_FILTER);
  setExpenseSort(DEFAULT_SORT);
}

export function getFilterPool(): FilterPool {
  return pool;
}

export function setFilterPool(next: FilterPool): void {
  if (next.all === pool.all && next.searched === pool.searched) return;
  pool = next;
  filterChanged.raise();
}

/** Says whose feed of which house is looked at; a change forgets the filter and answers true. */
export function noteFilterScope(me: string | null | undefined, houseId: string | null | undefined): boolean {
  const next = `${me ?? ''}/${houseId ?? ''}`;
  const changed = scope !== null && scope !== next;
  scope = next;
  if (changed) clearFilters();
  return changed;
}

export function getExpenseSort(): SortKey {
  return sort;
}

export function setExpenseSort(key: SortKey): void {
  sort = key;
  sortChanged.raise();
}

export function isDefaultView(shown: ExpenseFilter, key: string): boolean {
  return isFilterEmpty(shown) && key === DEFAULT_SORT;
}

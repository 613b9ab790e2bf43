/*
 * Lets components follow the expense filter, its pool and the sort order, which are kept outside
 * React. Each hook subscribes to a store and redraws when its getter returns something new.
 */
import { useSyncExternalStore } from 'react';
import type { ExpenseFilter } from '@/money/expense-filter';
import type { SortKey } from '@/money/expense-sort';
import {
  type FilterPool,
  getExpenseFilter,
  getExpenseSort,
  getFilterPool,
  subscribeToExpenseFilter,
  subscribeToExpenseSort,
} from '@/money/expense-view';

/**
 * React compares snapshots by identity, so the getter must return the same object until the filter
 * changes.
 */
export function useExpenseFilter(): ExpenseFilter {
  return useSyncExternalStore(subscribeToExpenseFilter, getExpenseFilter, getExpenseFilter);
}

/**
 * The pool is read again when the filter's subscribers are told of a change; it has no
 * subscription of its own.
 */
export function useFilterPool(): FilterPool {
  return useSyncExternalStore(subscribeToExpenseFilter, getFilterPool, getFilterPool);
}

export function useExpenseSort(): SortKey {
  return useSyncExternalStore(subscribeToExpenseSort, getExpenseSort, getExpenseSort);
}

import { useNavigation } from 'expo-router';
import { useEffect, useMemo, useState } from 'react';
import type { SettledPeriod } from '@/core/expenses/settled-expenses';
import type { ExpenseRecord } from '@/core/records';
import type { ExpenseItemContext } from '@/money/activity-item';
import { EMPTY_FILTER, isFilterEmpty } from '@/money/expense-filter';
import { matchesSearch, searchTokens } from '@/money/expense-search';
import {
  clearFilters,
  isDefaultView,
  noteFilterScope,
  setExpenseFilter,
  setFilterPool,
} from '@/money/expense-view';
import { useExpenseFilter, useExpenseSort } from '@/ui/lists/feed';
import { feedOf } from './feed-items';
import type { useOpenPeriod } from './use-open-period';

type OpenPeriod = ReturnType<typeof useOpenPeriod>;

/** How long typing and choosing may pause before the rest of the period is loaded for them. */
const LOAD_ALL_AFTER_MS = 150;
const NONE: ExpenseRecord[] = [];

/** What of the loaded expenses shows, by search, filter and order. */
export function useFeed(period: OpenPeriod, latest: SettledPeriod | null, context: ExpenseItemContext) {
  const { nameOf, currency } = context;
  const [search, setSearch] = useState('');
  const [settledChoice, setSettledChoice] = useState<boolean | null>(null);
  const filter = useExpenseFilter();
  const sort = useExpenseSort();

  const open = period.expenses;
  const settled = latest?.expenses ?? NONE;
  const pool = useMemo(() => [...open, ...settled], [open, settled]);
  const tokens = useMemo(() => searchTokens(search), [search]);
  const searching = tokens.length > 0;
  const searched = useMemo(
    () =>
      tokens.length ? pool.filter((expense) => matchesSearch(expense, tokens, { nameOf, currency })) : pool,
    [pool, tokens, nameOf, currency],
  );
  // The filter sheet counts in what this feed holds.
  useEffect(() => setFilterPool({ all: pool, searched }), [pool, searched]);

  const isWhole = searching || !isDefaultView(filter, sort);
  useRest(period, isWhole);

  const settlement = latest?.settlement ?? null;
  const { more } = period;
  const feed = useMemo(
    () =>
      feedOf({
        open,
        settled,
        settlement,
        more,
        searched,
        searching,
        filter,
        sort,
        settledChoice,
        currency,
      }),
    [open, settled, settlement, more, searched, searching, filter, sort, settledChoice, currency],
  );
  return {
    ...feed,
    search,
    setSearch,
    foldSettled: setSettledChoice,
    canFilter: pool.length > 0 || !isFilterEmpty(filter),
    /** The filter sheet has changed something. */
    isAltered: !isDefaultView(filter, sort),
    isNarrowed: searching || !isFilterEmpty(filter),
    /** Search, filter or order need the whole period, not only what has been scrolled to. */
    isWhole,
  };
}

/** Nobody finds the filter of another house or user, nor the one with which they left the tab. */
export function useOwnFilter(userId: string, houseId: string): void {
  useEffect(() => void noteFilterScope(userId, houseId), [userId, houseId]);
  useEffect(() => clearFilters, []);
  const tab = useNavigation();
  useEffect(
    () =>
      tab.addListener('blur', () => {
        // The filter sheet, or an expense, covers the tab without leaving it.
        const tabs = tab.getState();
        if (tabs && tabs.routes[tabs.index]?.name !== 'activity') setExpenseFilter(EMPTY_FILTER);
      }),
    [tab],
  );
}

function useRest({ more, loadMoreOpen, loadingMore, moreFailed }: OpenPeriod, needed: boolean): void {
  const due = needed && more && !loadingMore && !moreFailed;
  useEffect(() => {
    if (!due) return;
    const timer = setTimeout(() => void loadMoreOpen(true), LOAD_ALL_AFTER_MS);
    return () => clearTimeout(timer);
  }, [due, loadMoreOpen]);
}

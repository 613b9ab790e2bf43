import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import { onDataChanged } from '@/core/data/data-changed';
import { createCoalescer } from '@/core/data/fetch-tracker';
import {
  appendPage,
  cursorAfter,
  isLastPage,
  LEDGER_PAGE_SIZE,
  newestCreatedAt,
  rowsWrittenSince,
} from '@/money/ledger-paging';
import { rowShape } from '@/money/ledger-rows';
import type { DirectLedgerRow } from '@/money/records';
import {
  type DirectLedgerBalance,
  fetchDirectLedgerBalance,
  fetchDirectLedgerPage,
  fetchWholeDirectLedger,
} from '../ledger/direct-ledger-data';
import { fetchSettleUpIous, type SettleUpIou } from '../ledger/ledger-data';
import { takeLedgerTouched } from '../ledger/touched-ledgers';

type Loaded = {
  balance: DirectLedgerBalance;
  /** Newest first; each visit begins again with the first page. */
  rows: DirectLedgerRow[];
  /** There are no older lines. */
  done: boolean;
};

const MERGE_WRITES_MS = 50;
const NO_IDS: ReadonlySet<string> = new Set();
const NO_IOUS: ReadonlyMap<string, SettleUpIou> = new Map();

/** The ledger with one person, read anew whenever its page comes into view. */
export function useDirectLedger(friendId: string | null) {
  const [loaded, setLoaded] = useState<Loaded | null>(null);
  const [error, setError] = useState<unknown>(null);
  const [flashIds, setFlashIds] = useState(NO_IDS);
  const [ious, setIous] = useState(NO_IOUS);
  const [refreshing, setRefreshing] = useState(false);
  /** Counts loads: the answer of an older one is dropped. */
  const load = useRef(0);
  const newest = useRef<number | null>(null);
  const loadingMore = useRef(false);
  /** For how many lines so far. */
  const asked = useRef(LEDGER_PAGE_SIZE);
  const held = useRef(false);
  const [olderFailed, setOlderFailed] = useState(false);

  const readIous = useCallback((page: DirectLedgerRow[], current: number, older: boolean) => {
    const ids = page.flatMap((row) => (rowShape(row) === 'iou' ? row.id : []));
    fetchSettleUpIous(ids).then(
      (found) => {
        if (current === load.current) setIous((known) => (older ? new Map([...known, ...found]) : found));
      },
      // They show as ordinary IOUs then.
      () => {},
    );
  }, []);

  const reload = useCallback(
    async (flash = false, keepPlace = false): Promise<void> => {
      if (!friendId) return;
      load.current += 1;
      const current = load.current;
      if (!keepPlace) asked.current = LEDGER_PAGE_SIZE;
      const count = asked.current;
      setError(null);
      setOlderFailed(false);
      try {
        const [balance, page] = await Promise.all([
          fetchDirectLedgerBalance(friendId),
          keepPlace ? fetchWholeDirectLedger(friendId, count) : fetchDirectLedgerPage(friendId, null),
        ]);
        if (current !== load.current) return;
        if (asked.current > count) return reload(flash, true);
        setFlashIds(flash ? rowsWrittenSince(page, newest.current) : NO_IDS);
        const latest = newestCreatedAt(page);
        if (latest !== null) newest.current = Math.max(latest, newest.current ?? latest);
        setLoaded({ balance, rows: page, done: isLastPage(page, count) });
        readIous(page, current, false);
      } catch (failure) {
        // What shows already may stay.
        if (current === load.current) setError(failure);
      }
    },
    [friendId, readIous],
  );

  useFocusEffect(
    useCallback(() => {
      const load = (keepPlace: boolean) => void reload(takeLedgerTouched(friendId), keepPlace);
      load(false);
      // A sheet may have been left while it saved: its line comes when the page is in front already. The same happens when
      // somebody comes back to the app, who may be reading older lines.
      const later = createCoalescer(() => held.current || load(true), MERGE_WRITES_MS);
      const stop = onDataChanged(later.request);
      return () => {
        stop();
        later.cancel();
      };
    }, [friendId, reload]),
  );

  async function loadMore(): Promise<void> {
    if (!friendId || !loaded?.rows.length || loaded.done || loadingMore.current) return;
    const current = load.current;
    loadingMore.current = true;
    asked.current = loaded.rows.length + LEDGER_PAGE_SIZE;
    setOlderFailed(false);
    try {
      const page = await fetchDirectLedgerPage(friendId, cursorAfter(loaded.rows));
      if (current !== load.current) return;
      setLoaded((now) => now && { ...now, rows: appendPage(now.rows, page), done: isLastPage(page) });
      readIous(page, current, true);
    } catch {
      if (current === load.current) setOlderFailed(true);
    } finally {
      loadingMore.current = false;
    }
  }

  return {
    /** Null until the first load has succeeded. */
    balance: loaded?.balance ?? null,
    rows: loaded?.rows ?? [],
    done: loaded?.done ?? false,
    /** The next page could not be read. */
    olderFailed,
    /** Nothing could be read so far. */
    error: loaded ? null : error,
    /** Lines that another screen has just written, to be pointed out once. */
    flashIds,
    spendFlash: useCallback(
      (id: string) =>
        setFlashIds((ids) => (ids.has(id) ? new Set([...ids].filter((other) => other !== id)) : ids)),
      [],
    ),
    /** By line. */
    ious,
    refreshing,
    reload,
    /** Keeps the lines as they are through the page's own writes, which end the ledger. */
    hold: (on: boolean) => {
      held.current = on;
    },
    loadMore,
    pullToRefresh: async () => {
      setRefreshing(true);
      await reload();
      setRefreshing(false);
    },
  };
}

export type DirectLedgerState = ReturnType<typeof useDirectLedger>;

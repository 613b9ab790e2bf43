import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { afterInteractions } from '@/ui/after-interactions';
import { onDataChanged } from './data-changed';
import { createCoalescer, createFetchTracker, shouldResetForKeyChange } from './fetch-tracker';
import {
  cacheGeneration,
  DEFAULT_MIN_REFETCH_MS,
  readMemory,
  readPersisted,
  shouldRefetch,
  watchForCacheReset,
  writeMemory,
  writePersisted,
} from './focus-cache';

const MERGE_WRITES_MS = 50;

export type FocusData<T> = {
  /** Stays through a failed load. */
  data: T | null;
  /** Nothing to show yet, and a first load is expected. */
  loading: boolean;
  /** A pull-to-refresh runs. */
  refreshing: boolean;
  error: Error | null;
  refresh: () => Promise<void>;
  /**
   * For after a write that shows already: loads anew, and is over only when a result that holds the write shows.
   * Without a network that can take until it is back.
   */
  renewed: () => Promise<void>;
  pullToRefresh: () => Promise<void>;
};

type Options = {
  /** Shares results with other screens; must hold the user's id. */
  cacheKey?: string | null;
  /** Also keeps the result on the phone, for a start without a network. */
  persist?: boolean;
  minRefetchMs?: number;
};

/**
 * The one way screens read data: loads when the screen gains focus, when `dependencies` change and, while it is
 * focused, after any write. Only the newest fetch may change what is shown.
 */
export function useFocusData<T>(
  fetcher: () => Promise<T>,
  dependencies: readonly unknown[] = [],
  { cacheKey, persist = false, minRefetchMs = DEFAULT_MIN_REFETCH_MS }: Options = {},
): FocusData<T> {
  const key = cacheKey || undefined;
  const [first] = useState(() => (key ? readMemory(key) : null));
  const [data, setData] = useState<T | null>((first?.data as T | undefined) ?? null);
  const [loading, setLoading] = useState(!first);
  const [refreshing, setRefreshing] = useState(false);
  const [error, setError] = useState<Error | null>(null);
  const [tracker] = useState(() => createFetchTracker(cacheGeneration, key));
  const shownAt = useRef(first?.at ?? 0);
  const lastKey = useRef(key);
  const lastDependencies = useRef<readonly unknown[] | null>(null);
  const kept = useKept(dependencies);
  const waiting = useRef<(() => void)[]>([]);

  const latestFetcher = useRef(fetcher);
  useEffect(() => {
    latestFetcher.current = fetcher;
  });

  useEffect(() => {
    if (key) watchForCacheReset();
  }, [key]);

  useEffect(() => {
    if (key === lastKey.current) return;
    const reset = shouldResetForKeyChange(lastKey.current, key);
    lastKey.current = key;
    tracker.moveTo(key);
    if (!reset) return;
    const entry = key ? readMemory(key) : null;
    shownAt.current = entry?.at ?? 0;
    setData((entry?.data as T | undefined) ?? null);
    setLoading(!entry);
    setError(null);
  }, [key, tracker]);

  useEffect(() => {
    if (!key || !persist || readMemory(key)) return;
    let current = true;
    readPersisted(key).then((stored) => {
      if (!current || stored === null || tracker.key !== key) return;
      setData((shown) => shown ?? (stored as T));
      setLoading(false);
    });
    return () => {
      current = false;
    };
  }, [key, persist, tracker]);

  const load = useCallback(
    async (forced: boolean): Promise<void> => {
      if (key && !shouldRefetch(key, minRefetchMs, { forced })) {
        const entry = readMemory(key);
        if (entry && entry.at > shownAt.current) {
          shownAt.current = entry.at;
          setData(entry.data as T);
          setError(null);
        }
        setLoading(false);
        return;
      }
      const stamp = tracker.begin(key, Date.now());
      const counts = () => tracker.accepts(stamp) && tracker.isLatest(stamp);
      try {
        const result = await latestFetcher.current();
        if (!counts()) return;
        setData(result);
        setError(null);
        setLoading(false);
        for (const goOn of waiting.current.splice(0)) goOn();
        if (!key) return;
        writeMemory(key, result, stamp.startedAt);
        shownAt.current = stamp.startedAt;
        if (!persist) return;
        afterInteractions(() => {
          if (!tracker.acceptsWrite(stamp)) return;
          tracker.noteWritten(stamp);
          void writePersisted(key, result);
        });
      } catch (thrown) {
        if (!counts()) return;
        setError(asError(thrown));
        setLoading(false);
      }
    },
    [key, persist, minRefetchMs, tracker],
  );

  useFocusEffect(
    useCallback(() => {
      const changed = lastDependencies.current !== null && lastDependencies.current !== kept;
      lastDependencies.current = kept;
      if (changed && !key) {
        setData(null);
        setLoading(true);
      }
      void load(changed);
      const reload = createCoalescer(() => void load(true), MERGE_WRITES_MS);
      const unsubscribe = onDataChanged(reload.request);
      return () => {
        reload.cancel();
        unsubscribe();
      };
    }, [kept, key, load]),
  );

  const refresh = useCallback(() => load(true), [load]);
  const renewed = useCallback(
    () =>
      new Promise<void>((resolve) => {
        waiting.current.push(resolve);
        void load(true);
      }),
    [load],
  );
  const pullToRefresh = useCallback(async () => {
    setRefreshing(true);
    await load(true);
    setRefreshing(false);
  }, [load]);

  return { data, loading, refreshing, error, refresh, renewed, pullToRefresh };
}

/** The same list as long as its elements stay the same. */
function useKept(list: readonly unknown[]): readonly unknown[] {
  const [kept, setKept] = useState(list);
  const same = kept.length === list.length && kept.every((value, index) => Object.is(value, list[index]));
  if (same) return kept;
  setKept(list);
  return list;
}

/** The backend client's errors are plain objects; their code and message stay readable. */
function asError(thrown: unknown): Error {
  if (thrown instanceof Error) return thrown;
  if (typeof thrown === 'object' && thrown !== null) return Object.assign(new Error(), thrown);
  return new Error(String(thrown));
}

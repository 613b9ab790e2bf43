import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { isNetworkError } from '@/core/problems';
import { afterInteractions } from '@/ui/base/after-interactions';
import { freshnessAsked, onDataChanged, onFreshnessAsked } from './data-changed';
import { createCoalescer, createFetchTracker, shouldResetForKeyChange } from './fetch-tracker';
import {
  cacheGeneration,
  changedSince,
  DEFAULT_MIN_REFETCH_MS,
  onMemoryWritten,
  readMemory,
  readPersisted,
  shouldRefetch,
  thisMoment,
  watchForCacheReset,
  writeMemory,
  writePersisted,
} from './focus-cache';

const MERGE_WRITES_MS = 50;
/** After so long a load that the network has lost, or that somebody waits for, is tried again … */
const LOAD_AGAIN_MS = 4000;
/** … and each time after twice as long, up to this. */
const LONGEST_PAUSE_MS = 30_000;

export type FocusData<T> = {
  /** Stays through a failed load. */
  data: T | null;
  /** Nothing to show yet, and a first load is expected. */
  loading: boolean;
  /** A pull-to-refresh runs. */
  refreshing: boolean;
  error: Error | null;
  /** Loaded since the screen opened; until then it may show what was known before. */
  fresh: boolean;
  refresh: () => Promise<void>;
  /**
   * For after a write that shows already: loads anew, again and again if need be, and is over only when a result that
   * holds the write shows. Without a network that can take until it is back.
   */
  renewed: () => Promise<void>;
  pullToRefresh: () => Promise<void>;
};

/** What lies on the phone: an earlier build of the app may not have known all fields. */
type Kept<T> = T extends null ? never : T extends readonly unknown[] ? T : Partial<T>;

type Options<T, Stored = Kept<T>> = {
  /** Shares results with other screens, which show each at once; must hold the user's id. */
  cacheKey?: string | null;
  /**
   * Also keeps the result on the phone, for a start without a network. With a function, what an earlier build of the app
   * has kept is better than nothing: the function fills in the fields that may be missing. In rows that are as old,
   * columns that came later are undefined, and have to read as null does.
   */
  persist?: boolean | ((kept: Stored) => T);
  /** The list in the result, newest first, whose end may be left out where the phone has no room for all of it. */
  longList?: keyof T & string;
  minRefetchMs?: number;
  /** Stands beside the page's own data, and loads anew with it when somebody refreshes the page. */
  beside?: boolean;
};

/**
 * The one way screens read data: loads when the screen gains focus, when `dependencies` change and, while it is
 * focused, after any write. What is shown never gives way to something older.
 */
export function useFocusData<T>(
  fetcher: () => Promise<T>,
  dependencies: readonly unknown[] = [],
  {
    cacheKey,
    persist = false,
    longList,
    minRefetchMs = DEFAULT_MIN_REFETCH_MS,
    beside = false,
  }: Options<NoInfer<T>, Kept<T>> = {},
): FocusData<T> {
  const key = cacheKey || undefined;
  const [first] = useState(() => (key ? readMemory(key) : null));
  const [data, setData] = useState<T | null>((first?.data as T | undefined) ?? null);
  const [loading, setLoading] = useState(!first);
  const [refreshing, setRefreshing] = useState(false);
  const [error, setError] = useState<Error | null>(null);
  const [fresh, setFresh] = useState(false);
  const [tracker] = useState(() => createFetchTracker(cacheGeneration, key));
  const shownAt = useRef(first?.at.order ?? 0);
  const lastKey = useRef(key);
  const lastDependencies = useRef<readonly unknown[] | null>(null);
  const kept = useKept(dependencies);
  const waiting = useRef<{ since: number; goOn: () => void }[]>([]);
  const again = useRef<ReturnType<typeof setTimeout>>(undefined);
  const pause = useRef(LOAD_AGAIN_MS);
  const focused = useRef(false);
  const failed = useRef(false);
  const report = useCallback((failure: Error | null) => {
    failed.current = failure !== null;
    setError(failure);
  }, []);

  const latestFetcher = useRef(fetcher);
  const latestPersist = useRef(persist);
  useEffect(() => {
    latestFetcher.current = fetcher;
    latestPersist.current = persist;
  });
  const isKept = persist !== false;
  const readKept = useCallback(async (of: string, { anyBuild = false } = {}): Promise<T | null> => {
    const fill = latestPersist.current;
    const isAnyGood = typeof fill === 'function';
    const stored = await readPersisted(of, { anyBuild: anyBuild && isAnyGood });
    return stored !== null && isAnyGood ? fill(stored as Kept<T>) : (stored as T | null);
  }, []);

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
    shownAt.current = entry?.at.order ?? 0;
    setData((entry?.data as T | undefined) ?? null);
    setLoading(!entry);
    setFresh(false);
    report(null);
  }, [key, tracker, report]);

  useEffect(() => {
    if (!key || !isKept || readMemory(key)) return;
    let current = true;
    readKept(key).then((stored) => {
      if (!current || stored === null || tracker.key !== key) return;
      setData((shown) => shown ?? stored);
      setLoading(false);
    });
    return () => {
      current = false;
    };
  }, [key, isKept, readKept, tracker]);

  useEffect(() => {
    if (!key) return;
    return onMemoryWritten((written) => {
      const entry = written === key ? readMemory(key) : null;
      if (!entry || entry.at.order <= shownAt.current) return;
      shownAt.current = entry.at.order;
      setData(entry.data as T);
      setLoading(false);
      report(null);
    });
  }, [key, report]);

  const load = useCallback(
    async (forced: boolean): Promise<void> => {
      if (key && !shouldRefetch(key, minRefetchMs, { forced })) return setLoading(false);
      clearTimeout(again.current);
      const stamp = tracker.begin(thisMoment());
      const { startedAt } = stamp;
      try {
        const result = await latestFetcher.current();
        if (!tracker.accepts(stamp)) return;
        tracker.noteShown(stamp);
        pause.current = LOAD_AGAIN_MS;
        // Another screen may have had a newer answer.
        if (startedAt.order > shownAt.current) {
          shownAt.current = startedAt.order;
          setData(result);
        }
        setFresh(true);
        setLoading(false);
        // One that ends after a newer one has failed may lack what was written between them.
        if (tracker.isLatest(stamp) || !changedSince(startedAt)) report(null);
        const [still, over] = partition(waiting.current, ({ since }) => since > startedAt.order);
        waiting.current = still;
        for (const { goOn } of over) goOn();
        if (!key) return;
        writeMemory(key, result, startedAt);
        if (!isKept) return;
        afterInteractions(() => {
          if (!tracker.acceptsWrite(stamp)) return;
          tracker.noteWritten(stamp);
          void writePersisted(key, result, longList);
        });
      } catch (thrown) {
        const older = key && isKept ? await readKept(key, { anyBuild: true }) : null;
        if (!tracker.accepts(stamp) || !tracker.isLatest(stamp)) return;
        if (older !== null) setData((shown) => shown ?? older);
        report(asError(thrown));
        setLoading(false);
        if (focused.current && (isNetworkError(thrown) || waiting.current.length)) {
          again.current = setTimeout(() => void load(true), pause.current);
          pause.current = Math.min(2 * pause.current, LONGEST_PAUSE_MS);
        }
      }
    },
    [key, isKept, readKept, longList, minRefetchMs, tracker, report],
  );

  useFocusEffect(
    useCallback(() => {
      const changed = lastDependencies.current !== null && lastDependencies.current !== kept;
      lastDependencies.current = kept;
      if (changed) tracker.moveTo(key);
      if (changed && !key) {
        setData(null);
        setLoading(true);
      }
      focused.current = true;
      void load(changed);
      const reload = createCoalescer(() => void load(true), MERGE_WRITES_MS);
      const stopListening = [onDataChanged(reload.request)];
      if (beside) stopListening.push(onFreshnessAsked(() => void load(true)));
      return () => {
        focused.current = false;
        reload.cancel();
        clearTimeout(again.current);
        for (const stop of stopListening) stop();
      };
    }, [kept, key, load, tracker, beside]),
  );

  const refresh = useCallback(() => {
    if (failed.current) freshnessAsked();
    return load(true);
  }, [load]);
  const renewed = useCallback(
    () =>
      new Promise<void>((resolve) => {
        waiting.current.push({ since: thisMoment().order, goOn: resolve });
        void load(true);
      }),
    [load],
  );
  const pullToRefresh = useCallback(async () => {
    setRefreshing(true);
    freshnessAsked();
    await load(true);
    setRefreshing(false);
  }, [load]);

  return { data, loading, refreshing, error, fresh, refresh, renewed, pullToRefresh };
}

function partition<Item>(items: readonly Item[], isFirst: (item: Item) => boolean): [Item[], Item[]] {
  return [items.filter(isFirst), items.filter((item) => !isFirst(item))];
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

import { useState } from 'react';
import { useFocusData } from '@/core/data/use-focus-data';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';
import { fetchHqThreads, type HqFilter } from './hq-service';
import { mergeThreads } from './hq-words';

type Page = Awaited<ReturnType<typeof fetchHqThreads>>;

/** The conversations of one filter, page by page; each look at the screen begins with the first page again. */
export function useHqThreads(filter: HqFilter) {
  const { data, loading, error, refresh, refreshing, pullToRefresh } = useFocusData(
    () => fetchHqThreads(filter),
    [filter],
  );
  /** All pages so far, as long as the first is still the one they follow. */
  const [longer, setLonger] = useState<{ first: Page; all: Page } | null>(null);
  const page = data && longer?.first === data ? longer.all : data;
  const { oneAtATime } = useOneAtATime();

  const [waiting, setWaiting] = useState(0);
  if (page && page.waiting !== waiting) setWaiting(page.waiting);

  async function loadMore(): Promise<void> {
    if (!data || !page?.more) return;
    await oneAtATime(async () => {
      const next = await fetchHqThreads(filter, page.threads.length);
      setLonger({ first: data, all: { ...next, threads: mergeThreads(page.threads, next.threads) } });
      // After a failure, coming near the end again tries again.
    }).catch(() => {});
  }

  return {
    threads: page?.threads ?? [],
    waiting,
    loading,
    error,
    refresh,
    refreshing,
    pullToRefresh,
    loadMore,
  };
}

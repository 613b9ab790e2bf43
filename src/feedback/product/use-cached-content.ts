import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { onDataChanged } from '@/core/data/data-changed';
import { recallList, remember } from '@/platform/plain-store';
import { fetchOffers, fetchRoadmap } from './product-data';

type CachedContent<T> = {
  /** Null until the phone's copy or a fetch brings a list. */
  data: T[] | null;
  /** The last fetch has; the list that was there stays. */
  failed: boolean;
  refreshing: boolean;
  refresh: () => Promise<void>;
  pullToRefresh: () => Promise<void>;
};

export const useRoadmap = () => useCachedContent('hovi:roadmap:v1', fetchRoadmap);
export const useOffers = (enabled = true) => useCachedContent('hovi:offers:v1', fetchOffers, enabled);

/**
 * A list that is the same for everybody: the phone's last copy shows at once, also to the next user, and every look
 * at the screen renews it. A failed fetch changes nothing.
 */
function useCachedContent<T>(key: string, fetcher: () => Promise<T[]>, enabled = true): CachedContent<T> {
  const [data, setData] = useState<T[] | null>(null);
  const [failed, setFailed] = useState(false);
  const [refreshing, setRefreshing] = useState(false);

  useEffect(() => {
    let shown = true;
    recallList<T>(key).then((stored) => {
      if (shown && stored) setData((present) => present ?? stored);
    });
    return () => {
      shown = false;
    };
  }, [key]);

  const refresh = useCallback(async () => {
    if (!enabled) return;
    const fetched = await fetcher().catch(() => null);
    setFailed(!fetched);
    if (!fetched) return;
    setData(fetched);
    await remember(key, JSON.stringify(fetched));
  }, [key, fetcher, enabled]);

  useFocusEffect(
    useCallback(() => {
      void refresh();
      return onDataChanged(() => void refresh());
    }, [refresh]),
  );

  const pullToRefresh = useCallback(async () => {
    setRefreshing(true);
    await refresh();
    setRefreshing(false);
  }, [refresh]);

  return { data, failed, refreshing, refresh, pullToRefresh };
}

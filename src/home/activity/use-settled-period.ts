import { useEffect, useRef } from 'react';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchLatestSettlement, type SettledPeriod } from '@/core/expenses/settled-expenses';

/** The latest settle-up with its expenses, which are read once however often the page loads anew. */
export function useSettledPeriod(houseId: string, userId: string) {
  const known = useRef<SettledPeriod | null>(null);
  const loader = useFocusData(() => fetchLatestSettlement(houseId, known.current), [houseId, userId], {
    cacheKey: `activity-settled-v2:${userId}:${houseId}`,
    persist: true,
  });
  useEffect(() => {
    known.current = loader.data;
  }, [loader.data]);
  return loader;
}

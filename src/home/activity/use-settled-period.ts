import { useRef } from 'react';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchLatestSettlement, type SettledPeriod } from '@/core/expenses/settled-expenses';
import type { GroupMemberRecord } from '@/core/records';

/**
 * The latest settle-up with its expenses. However often the page loads anew, these are read once, until the user asks
 * for what is new or somebody joins, who may take over a placeholder's expenses.
 */
export function useSettledPeriod(houseId: string, userId: string, members: readonly GroupMemberRecord[]) {
  const people = members.map(({ user_id }) => user_id).join();
  const known = useRef<{ people: string; period: SettledPeriod | null } | null>(null);
  const loader = useFocusData(
    async () => {
      const unchanged = known.current?.people === people ? known.current.period : null;
      const period = await fetchLatestSettlement(houseId, unchanged);
      known.current = { people, period };
      return period;
    },
    [houseId, userId, people],
    {
      cacheKey: `activity-settled-v2:${userId}:${houseId}`,
      persist: ({ settlement, expenses = [] }) => (settlement ? { settlement, expenses } : null),
    },
  );
  const refresh = () => {
    known.current = null;
    return loader.refresh();
  };
  return { ...loader, refresh };
}

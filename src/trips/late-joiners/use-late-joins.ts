import { useFocusData } from '@/core/data/use-focus-data';
import { fetchOpenExpensesAfter } from '@/core/expenses/open-period';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { isOrganiser } from '../model/trip-rules';
import { fetchLateJoins } from './late-join-data';
import { lateJoiners, lateJoinKey } from './late-join-rules';

/**
 * What `LateJoinerCard` asks about. A page shows what stands below the card only once this is loaded: the card would
 * push it down just as somebody presses it.
 */
export function useLateJoins(trip: GroupRecord, me: string, active: readonly GroupMemberRecord[]) {
  const offers = isOrganiser(trip, me);
  return useFocusData(
    async () => {
      const [asked, open] = await Promise.all([
        fetchLateJoins(trip.id),
        // The page's own don't tell who shares them.
        offers ? fetchOpenExpensesAfter(trip.id, null) : [],
      ]);
      // Nobody is asked again, neither while they think nor after they declined.
      const known = new Set(asked.map(({ expense_id, user_id }) => `${expense_id} ${user_id}`));
      const isAsked = (expenseId: string, userId: string) => known.has(`${expenseId} ${userId}`);
      return { asked, joiners: lateJoiners(active, open, isAsked) };
    },
    [trip.id, offers, active.map(lateJoinKey).join()],
    { cacheKey: `late-joins:${me}:${trip.id}`, persist: true, minRefetchMs: 0, beside: true },
  );
}

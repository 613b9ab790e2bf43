import { useState } from 'react';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchLedgerProfiles } from '@/core/people/friendships';
import type { ProfileCard } from '@/core/people/profiles';
import type { LedgerFriendRecord } from '@/money/records';

const NOBODY: ReadonlyMap<string, ProfileCard> = new Map();

/** The accounts that share their ledger with the user, by id; none until they have been read. */
export const useLinkedAccounts = (
  userId: string | null,
  friends: readonly Pick<LedgerFriendRecord, 'linked_user_id'>[],
): ReadonlyMap<string, ProfileCard> =>
  useAccounts(
    userId,
    friends.flatMap(({ linked_user_id }) => linked_user_id ?? []),
  );

/** Those that share one, or once did. */
export function useAccounts(
  userId: string | null,
  accountIds: readonly string[],
): ReadonlyMap<string, ProfileCard> {
  const ids = [...accountIds].sort();
  const key = ids.join();
  const { data } = useFocusData<ReadonlyMap<string, ProfileCard>>(() => fetchLedgerProfiles(ids), [key], {
    cacheKey: userId && key && `ledger-profiles:${userId}:${key}`,
  });
  // Those of before stay until the next are there: their captions make room in lists.
  const [last, setLast] = useState(NOBODY);
  if (data && data !== last) setLast(data);
  return data ?? last;
}

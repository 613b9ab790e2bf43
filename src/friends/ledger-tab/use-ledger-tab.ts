import { useMemo } from 'react';
import { ledgerCacheKey } from '@/core/data/focus-cache';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchFriendships, fetchLedgerProfiles, sortFriendships } from '@/core/people/friendships';
import type { ProfileCard } from '@/core/people/profiles';
import { useSignedPhotos } from '@/core/photos/personal-photos';
import { ledgerLines, netPosition } from '@/money/friend-ledger';
import { friendPhoto } from '@/ui/people';
import { fetchLedgerInvites, fetchPersonalLedger } from '../ledger/ledger-data';
import { type LedgerPerson, ledgerPeople } from '../ledger/ledger-people';

const NOBODY: ReadonlyMap<string, ProfileCard> = new Map();

/** Everybody with whom the user has money going, from what the phone still knows first. */
export function useLedgerTab(userId: string) {
  const ledger = useFocusData(fetchPersonalLedger, [userId], {
    cacheKey: ledgerCacheKey(userId),
    persist: true,
  });
  const waiting = useWaitingInvitations(userId);
  const { people, netCents } = useMemo(() => {
    const { friends, entries } = ledger.data ?? { friends: [], entries: [] };
    const lines = ledgerLines(entries, friends, userId);
    return { people: ledgerPeople(friends, lines), netCents: netPosition(lines).netCents };
  }, [ledger.data, userId]);
  return { ledger, waiting, people, netCents, ...useFaces(userId, people) };
}

function useWaitingInvitations(userId: string): number {
  const friendships = useFocusData(fetchFriendships, [userId], {
    cacheKey: `friendships:${userId}`,
    persist: true,
    beside: true,
  });
  const invites = useFocusData(fetchLedgerInvites, [userId], {
    cacheKey: `ledger-invites:${userId}`,
    persist: true,
    beside: true,
  });
  const requests = sortFriendships(friendships.data ?? [], userId).incoming;
  return requests.length + (invites.data?.length ?? 0);
}

function useFaces(userId: string, people: readonly LedgerPerson[]) {
  const ids = people.flatMap(({ friend }) => friend.linked_user_id ?? []).join();
  const profiles = useFocusData<ReadonlyMap<string, ProfileCard>>(
    () => (ids ? fetchLedgerProfiles(ids.split(',')).catch(() => NOBODY) : Promise.resolve(NOBODY)),
    [ids],
    { cacheKey: ids ? `ledger-profiles:${userId}:${ids}` : null },
  );
  const photos = useSignedPhotos(people.map(({ friend }) => friend.avatar_path));
  const profileOf = ({ linked_user_id: id }: LedgerPerson['friend']) =>
    id ? profiles.data?.get(id) : undefined;
  return {
    usernameOf: (friend: LedgerPerson['friend']) => profileOf(friend)?.username ?? null,
    photoOf: (friend: LedgerPerson['friend']) => friendPhoto(friend, profileOf(friend)?.avatar_url, photos),
  };
}

import { useMemo } from 'react';
import { ledgerCacheKey } from '@/core/data/focus-cache';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchFriendships, sortFriendships } from '@/core/people/friendships';
import { useSignedPhotos } from '@/core/photos/personal-photos';
import { ledgerLines, netPosition } from '@/money/friend-ledger';
import { friendPhoto } from '@/ui/people';
import { fetchLedgerInvites, fetchPersonalLedger, ledgerFromPhone } from '../ledger/ledger-data';
import { type LedgerPerson, ledgerPeople } from '../ledger/ledger-people';
import { useLinkedAccounts } from '../ledger/use-linked-accounts';

/** Everybody with whom the user has money going, from what the phone still knows first. */
export function useLedgerTab(userId: string) {
  const ledger = useFocusData(fetchPersonalLedger, [userId], {
    cacheKey: ledgerCacheKey(userId),
    persist: ledgerFromPhone,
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
    persist: (friendships) => friendships,
    beside: true,
  });
  const invites = useFocusData(fetchLedgerInvites, [userId], {
    cacheKey: `ledger-invites:${userId}`,
    persist: (invites) => invites,
    beside: true,
  });
  const requests = sortFriendships(friendships.data ?? [], userId).incoming;
  return requests.length + (invites.data?.length ?? 0);
}

function useFaces(userId: string, people: readonly LedgerPerson[]) {
  const friends = people.map(({ friend }) => friend);
  const accounts = useLinkedAccounts(userId, friends);
  const photos = useSignedPhotos(friends.map(({ avatar_path }) => avatar_path));
  const accountOf = ({ linked_user_id: id }: LedgerPerson['friend']) => accounts.get(id ?? '');
  return {
    usernameOf: (friend: LedgerPerson['friend']) => accountOf(friend)?.username ?? null,
    photoOf: (friend: LedgerPerson['friend']) => friendPhoto(friend, accountOf(friend)?.avatar_url, photos),
  };
}

import {
  type FriendshipRecord,
  fetchFriendships,
  fetchProfilesWithRequestCards,
  otherSide,
  type SortedFriendships,
  sortFriendships,
} from '@/core/people/friendships';
import type { ProfileCard } from '@/core/people/profiles';
import { fetchSharedGroupCounts } from '@/core/people/shared-groups';
import { fetchLedgerInvites, fetchMyFriends, type IncomingLedgerInvite } from '@/friends';

export type People = {
  sorted: SortedFriendships;
  /** By user id; of somebody whose request waits, little is known. */
  profiles: Map<string, ProfileCard>;
  ledgerInvites: IncomingLedgerInvite[];
  /** How many houses and trips each person shares with the user. */
  sharedGroups: Map<string, number>;
  /** With whom the user shares a ledger. */
  ledgerPartners: Set<string>;
  /** The photos that the user gave people in their ledger, by user id. */
  ledgerPhotos: Map<string, string>;
};

/** Everybody the user has to do with. Without the friendships nothing can be shown; the rest may be missing. */
export async function fetchPeople(me: string): Promise<People> {
  const [friendships, ledgerInvites, sharedGroups, ledgerFriends] = await Promise.all([
    fetchFriendships(),
    fetchLedgerInvites().catch(() => []),
    fetchSharedGroupCounts(me).catch(() => new Map<string, number>()),
    fetchMyFriends(me).catch(() => []),
  ]);
  const others = (rows: FriendshipRecord[]) => rows.map((row) => otherSide(row, me));
  const sorted = sortFriendships(friendships, me);
  const linked = ledgerFriends.flatMap(({ linked_user_id: id, avatar_path }) =>
    id ? { id, avatar_path } : [],
  );
  return {
    sorted,
    profiles: await fetchProfilesWithRequestCards(
      others(friendships),
      others([...sorted.incoming, ...sorted.outgoing, ...sorted.blocked]),
    ),
    ledgerInvites,
    sharedGroups,
    ledgerPartners: new Set(linked.map(({ id }) => id)),
    ledgerPhotos: new Map(linked.flatMap(({ id, avatar_path }) => (avatar_path ? [[id, avatar_path]] : []))),
  };
}

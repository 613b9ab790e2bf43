import { useLocalSearchParams } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { fetchGroup } from './groups';
import { activeMembers, fetchGroupMembers } from './members';

export type LoadedGroup = {
  /** Null: not loaded yet, not there, or not for this user's eyes. */
  group: GroupRecord | null;
  /** In the order of joining, those who left included. */
  members: GroupMemberRecord[];
  active: GroupMemberRecord[];
  isTrip: boolean;
  loading: boolean;
  error: Error | null;
  /** To be called after a write: nothing else makes this hook look again. */
  refresh: () => Promise<void>;
};

type Fetched = {
  /** The group that was asked for. */
  id: string | null;
  group: GroupRecord | null;
  members: GroupMemberRecord[];
  error: Error | null;
};

const NOTHING: Fetched = { id: null, group: null, members: [], error: null };

/**
 * The group that a screen acts on: the one given, else the one that the route names as "group", else the user's
 * house, which costs no request.
 */
export function useGroup(groupId?: string | null): LoadedGroup {
  const { house, members, refreshHouse } = useSession();
  const { group: named } = useLocalSearchParams();
  const id = groupId || (typeof named === 'string' && named) || null;
  const otherId = id === house?.id ? null : id;

  const [fetched, setFetched] = useState(NOTHING);
  const newestFetch = useRef(0);

  const fetchOther = useCallback(async (): Promise<void> => {
    newestFetch.current += 1;
    const own = newestFetch.current;
    if (!otherId) return;
    // An answer that comes late, for the group before, must not take the place of the newer one.
    const show = (change: (known: Fetched) => Fetched) => {
      if (own === newestFetch.current) setFetched(change);
    };
    try {
      const [group, members] = await Promise.all([fetchGroup(otherId), fetchGroupMembers(otherId)]);
      show(() => ({ id: otherId, group, members, error: null }));
    } catch (thrown) {
      const error = thrown instanceof Error ? thrown : new Error(String(thrown));
      show((known) => ({ ...(known.id === otherId ? known : NOTHING), id: otherId, error }));
    }
  }, [otherId]);

  useEffect(() => void fetchOther(), [fetchOther]);

  const loaded = otherId
    ? { ...fetched, loading: fetched.id !== otherId, refresh: fetchOther }
    : { group: house, members, error: null, loading: false, refresh: refreshHouse };
  return {
    group: loaded.group,
    members: loaded.members,
    active: activeMembers(loaded.members),
    isTrip: loaded.group?.type === 'trip',
    loading: loaded.loading,
    error: loaded.error,
    refresh: loaded.refresh,
  };
}

/** The user's role in the group; null for whoever is not in it now. */
export const myRole = ({ active }: Pick<LoadedGroup, 'active'>, userId: string | null | undefined) =>
  (userId && active.find(({ user_id }) => user_id === userId)?.role) || null;

/** The part of a route's query that hands a group on; the user's own house needs none. */
export const groupParam = (
  group: Pick<GroupRecord, 'id'> | null | undefined,
  houseId: string | null | undefined,
) => (group && group.id !== houseId ? `group=${group.id}` : '');

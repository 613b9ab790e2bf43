import { useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { isRecordId } from '@/core/backend/record-id';
import { onFreshnessAsked } from '@/core/data/data-changed';
import { type LoadPhase, loadPhase } from '@/core/data/load-phase';
import { createSharedValue } from '@/core/data/shared-value';
import { LOAD_AGAIN_MS, LONGEST_PAUSE_MS } from '@/core/data/use-focus-data';
import { memberOf } from '@/core/groups/find-member';
import { isNetworkError } from '@/core/problems';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { whenSessionEnds } from '@/core/session/session-end';
import { useSession } from '@/core/session/session-provider';
import { nameOnTrip } from '@/money/person-labels';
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
  /** What a screen shows that is about this group: "ready" also without a network, when the group was seen before. */
  phase: LoadPhase;
  /** To be called after a write: nothing else makes this hook look again. */
  refresh: () => Promise<void>;
};

type Answer = { group: GroupRecord | null; members: GroupMemberRecord[]; error: Error | null };

/** The last answer about each group in this run, which every screen about the group shows. */
const answers = createSharedValue<ReadonlyMap<string, Answer>>(new Map());
/** The newest fetch that is on its way for each group. */
const newest = new Map<string, number>();
let fetches = 0;

whenSessionEnds(() => {
  newest.clear();
  answers.set(new Map());
});

const asTraveller = (member: GroupMemberRecord): GroupMemberRecord =>
  member.profile
    ? { ...member, profile: { ...member.profile, name: nameOnTrip(member.profile.name) } }
    : member;

const NO_GROUP = Promise.resolve<[null, GroupMemberRecord[]]>([null, []]);

async function fetchAnswer(id: string): Promise<void> {
  fetches += 1;
  const own = fetches;
  newest.set(id, own);
  // The backend would refuse an id that is none.
  const asked = isRecordId(id) ? Promise.all([fetchGroup(id), fetchGroupMembers(id)]) : NO_GROUP;
  const answer = await asked.then(
    ([group, members]) => ({
      group,
      members: group?.type === 'trip' ? members.map(asTraveller) : members,
      error: null,
    }),
    (thrown) => ({
      ...(answers.get().get(id) ?? { group: null, members: [] }),
      error: thrown instanceof Error ? thrown : new Error(String(thrown)),
    }),
  );
  // An answer from before a newer one, or for somebody who has signed out, changes nothing.
  if (newest.get(id) !== own) return;
  newest.delete(id);
  if (JSON.stringify(answer) === JSON.stringify(answers.get().get(id))) return;
  answers.set(new Map(answers.get()).set(id, answer));
}

/**
 * The group that a screen acts on: the one given, else the one that the route names as "group", else the user's
 * house, which the session keeps.
 */
export function useGroup(groupId?: string | null): LoadedGroup {
  const { house, members, refreshHouse } = useSession();
  const { group: named } = useLocalSearchParams();
  const id = groupId || (typeof named === 'string' && named) || null;
  const otherId = id === house?.id ? null : id;
  const answer = answers.useValue().get(otherId ?? '');

  const fetchOther = useCallback(async () => {
    if (otherId) await fetchAnswer(otherId);
  }, [otherId]);

  useEffect(() => {
    if (!otherId) return;
    void fetchOther();
    return onFreshnessAsked(() => void fetchOther());
  }, [otherId, fetchOther]);

  const isLost = isNetworkError(answer?.error);
  useFocusEffect(
    useCallback(() => {
      if (!isLost || !otherId) return;
      let again: ReturnType<typeof setTimeout>;
      const askAfter = (pause: number) => {
        again = setTimeout(() => {
          // A slow network may need longer, and asked once more it would have to begin anew.
          if (!newest.has(otherId)) void fetchAnswer(otherId);
          askAfter(Math.min(2 * pause, LONGEST_PAUSE_MS));
        }, pause);
      };
      askAfter(LOAD_AGAIN_MS);
      return () => clearTimeout(again);
    }, [isLost, otherId]),
  );

  const loaded = otherId
    ? { ...(answer ?? { group: null, members: [], error: null }), loading: !answer, refresh: fetchOther }
    : { group: house, members, error: null, loading: false, refresh: refreshHouse };
  const { group, loading, error } = loaded;
  return {
    ...loaded,
    active: activeMembers(loaded.members),
    isTrip: group?.type === 'trip',
    phase: loadPhase({ found: group !== null, loading, error }),
  };
}

/** For a form that divides among the people of a group: who is in the house is looked up anew as it opens. */
export function useWhoIsHereNow(): void {
  const { renewHouse } = useSession();
  useEffect(() => void renewHouse(), [renewHouse]);
}

/** Looks once more who is in the group when something names a person whom nobody here knows yet. */
export function useStrangers(
  userIds: readonly (string | null | undefined)[],
  { members, refresh }: Pick<LoadedGroup, 'members' | 'refresh'>,
): void {
  const asked = useRef(new Set<string>());
  const known = new Set(members.map(({ user_id }) => user_id));
  const strangers = members.length ? userIds.filter((id) => id && !known.has(id)) : [];
  const names = [...new Set(strangers)].join();
  useEffect(() => {
    const ids = names.split(',').filter((id) => id && !asked.current.has(id));
    if (!ids.length) return;
    for (const id of ids) asked.current.add(id);
    void refresh();
  }, [names, refresh]);
}

/** The user's role in the group; null for whoever is not in it now. */
export const myRole = ({ active }: Pick<LoadedGroup, 'active'>, userId: string | null | undefined) =>
  (userId && memberOf(active, userId)?.role) || null;

/** The part of a route's query that hands a group on; the user's own house needs none. */
export const groupParam = (
  group: Pick<GroupRecord, 'id'> | null | undefined,
  houseId: string | null | undefined,
) => (group && group.id !== houseId ? `group=${group.id}` : '');

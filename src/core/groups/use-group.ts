import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef } from 'react';
import { isRecordId } from '@/core/backend/record-id';
import {
  cacheGeneration,
  forgetGroup,
  keptKeys,
  type Moment,
  readMemory,
  readPersisted,
  thisMoment,
  writeMemory,
  writePersisted,
} from '@/core/data/focus-cache';
import { sameIfEqual } from '@/core/data/keep-rows';
import { type LoadPhase, loadPhase } from '@/core/data/load-phase';
import { useFocusData } from '@/core/data/use-focus-data';
import { memberOf } from '@/core/groups/find-member';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { nameOnTrip } from '@/money/person-labels';
import { fetchGroup } from './groups';
import { withNames } from './member-names';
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
  /** As the backend has it, and not as this phone last knew it. */
  isCurrent: boolean;
  /** What a screen shows that is about this group: "ready" also without a network, when the group was seen before. */
  phase: LoadPhase;
  refresh: () => Promise<void>;
};

const NOBODY: GroupMemberRecord[] = [];

type Answer = { id: string; group: GroupRecord | null; members: GroupMemberRecord[] };

const asTraveller = (member: GroupMemberRecord): GroupMemberRecord => ({
  ...member,
  short_name: nameOnTrip(member.short_name),
  full_name: nameOnTrip(member.full_name),
});

async function fetchAnswer(id: string): Promise<Answer> {
  // The backend would refuse an id that is none.
  if (!isRecordId(id)) return { id, group: null, members: [] };
  const [group, members] = await Promise.all([fetchGroup(id), fetchGroupMembers(id)]);
  if (!group) await forgetGroup(id);
  return { id, group, members: namedFor(group, members) };
}

const namedFor = (group: GroupRecord | null, members: GroupMemberRecord[]) =>
  group?.type === 'trip' ? members.map(asTraveller) : members;

/** An earlier build may have called people by other names. */
const fromPhone = ({ id = '', group = null, members = [] }: Partial<Answer>): Answer => ({
  id,
  group,
  members: namedFor(group, withNames(members)),
});

const keyOf = (userId: string, groupId: string) => `group:${userId}:${groupId}`;

/** Keeps groups with their people on the phone before they are opened there: that may be where there is no network. */
export function useGroupsOnPhone(userId: string, groups: readonly GroupRecord[] | undefined): void {
  const done = useRef(new Set<string>());
  useEffect(() => {
    for (const { id } of groups ?? []) {
      if (done.current.has(id)) continue;
      done.current.add(id);
      keepGroup(userId, id).catch(() => done.current.delete(id));
    }
  }, [userId, groups]);
}

async function keepGroup(userId: string, groupId: string): Promise<void> {
  const [key, began, generation] = [keyOf(userId, groupId), thisMoment(), cacheGeneration()];
  const answer = await fetchAnswer(groupId);
  if (generation !== cacheGeneration()) return;
  writeMemory(key, answer, began);
  await writePersisted(key, answer);
}

/** The phone forgets every trip that is missing in the list of the user's own, which began to load at that moment. */
export async function forgetOtherTrips(
  userId: string,
  began: Moment,
  own: readonly Pick<GroupRecord, 'id'>[],
): Promise<void> {
  const ids = new Set(own.map(({ id }) => id));
  const prefix = keyOf(userId, '');
  for (const key of await keptKeys().catch(() => [])) {
    const id = key.slice(prefix.length);
    if (!key.startsWith(prefix) || ids.has(id)) continue;
    // The user may have joined it while the list loaded.
    if ((readMemory(key)?.at.order ?? 0) > began.order) continue;
    const kept = (await readPersisted(key, { anyBuild: true })) as Partial<Answer> | null;
    if (kept?.group?.type === 'trip') await forgetGroup(id);
  }
}

/**
 * The group that a screen acts on: the one given, else the one that the route names as "group", else the user's
 * house, which the session keeps.
 */
export function useGroup(groupId?: string | null): LoadedGroup {
  const { session, house, members, refreshHouse } = useSession();
  const { group: named } = useLocalSearchParams();
  const id = groupId || (typeof named === 'string' && named) || null;
  const otherId = id === house?.id ? null : id;
  const userId = session?.user.id;
  const known = useRef<Answer | null>(null);
  const other = useFocusData(
    async () => (otherId ? sameIfEqual(known.current, await fetchAnswer(otherId)) : null),
    [otherId],
    {
      cacheKey: userId && otherId && keyOf(userId, otherId),
      persist: fromPhone,
      minRefetchMs: 0,
      beside: true,
    },
  );
  useEffect(() => {
    known.current = other.data;
  }, [other.data]);
  const answer = other.data?.id === otherId ? other.data : null;

  const loaded = otherId
    ? {
        group: answer?.group ?? null,
        members: answer?.members ?? NOBODY,
        error: other.error,
        loading: !answer && !other.error,
        isCurrent: other.fresh && !other.error,
        refresh: other.refresh,
      }
    : { group: house, members, error: null, loading: false, isCurrent: true, refresh: refreshHouse };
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

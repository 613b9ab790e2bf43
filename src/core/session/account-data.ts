import { supabase } from '@/core/backend/client';
import { readPersisted, writePersisted } from '@/core/data/focus-cache';
import { withNames } from '@/core/groups/member-names';
import { inOrderOfJoining, MEMBER_COLUMNS } from '@/core/groups/members';
import { isNetworkError } from '@/core/problems';
import type { GroupMemberRecord, GroupRecord, MembershipRow, ProfileRecord } from '@/core/records';
import { settleWithin } from '@/core/settle-within';

/** Refused: it did not get lost on the way, and this app may no longer read it. */
type Answer<T> = { value: T; failed: false } | { value: null; failed: true; refused: boolean };
const lost = { value: null, failed: true, refused: false } as const;
const failure = (error: unknown) => ({ ...lost, refused: !isNetworkError(error) });

const HOUSE_WAIT_MS = 5000;

/** A house with its members, or neither. */
type Home = { house: GroupRecord | null; members: GroupMemberRecord[] };

export type AccountAnswers = {
  profile: Answer<ProfileRecord | null>;
  home: Answer<Home>;
  isAppAdmin: boolean;
};

export const NO_ANSWERS: AccountAnswers = { profile: lost, home: lost, isAppAdmin: false };

/** What the app knows of the account from its last good load. */
export type SessionSnapshot = Home & { profile: ProfileRecord | null; isAppAdmin: boolean };

/** Asks for the profile, the staff flag and the house at once; without a confirmed session nothing is asked. */
export async function fetchAccount(userId: string, offline: boolean): Promise<AccountAnswers> {
  if (offline) return NO_ANSWERS;
  // The client kit would try again for seconds, while the app could show what it knows.
  const [profile, admin, home] = await Promise.all([
    supabase.rpc('my_profile', undefined, { get: true }).maybeSingle().retry(false),
    supabase.from('app_admins').select('user_id').eq('user_id', userId).maybeSingle().retry(false),
    fetchHome(userId),
  ]);
  return {
    profile: profile.error ? failure(profile.error) : { value: profile.data, failed: false },
    home,
    isAppAdmin: Boolean(admin.data),
  };
}

async function fetchHome(userId: string): Promise<Answer<Home>> {
  const { data, error } = await supabase
    .from('house_members')
    .select(`house_id, houses!inner(*, members:house_members(${MEMBER_COLUMNS}))`)
    .eq('user_id', userId)
    .is('left_at', null)
    .eq('houses.type', 'house')
    .limit(1)
    .maybeSingle()
    .retry(false);
  return error ? failure(error) : { value: homeOf(data), failed: false };
}

/**
 * Where somebody lives now, to be asked before they move: another phone or tab may have moved them since. Without an
 * answer in time it is the house that is known.
 */
export async function presentHouse(userId: string, known: GroupRecord | null): Promise<GroupRecord | null> {
  const home = await settleWithin<Answer<Home>>(fetchHome(userId), HOUSE_WAIT_MS, lost);
  return home.failed ? known : home.value.house;
}

function homeOf(row: { houses: GroupRecord & { members: MembershipRow[] } } | null): Home {
  if (!row) return { house: null, members: [] };
  const { members, ...house } = row.houses;
  return { house, members: withNames(inOrderOfJoining(members)) };
}

const snapshotKey = (userId: string) => `session:${userId}`;

export async function readSnapshot(userId: string): Promise<SessionSnapshot | null> {
  const stored = (await readPersisted(snapshotKey(userId), { anyBuild: true })) as SessionSnapshot | null;
  // An earlier build may have called people by other names.
  return Array.isArray(stored?.members) ? { ...stored, members: withNames(stored.members) } : null;
}

export const writeSnapshot = (userId: string, snapshot: SessionSnapshot) =>
  writePersisted(snapshotKey(userId), snapshot);

import { useMemo } from 'react';
import { supabase } from '@/core/backend/client';
import { useFocusData } from '@/core/data/use-focus-data';
import { withNames } from '@/core/groups/member-names';
import type { GroupMemberRecord } from '@/core/records';

const NOBODY: GroupMemberRecord[] = [];

/** What the user's ledger calls people whose accounts are gone, by user id. */
async function fetchKnownNames(userIds: string[]): Promise<Map<string | null, string>> {
  if (!userIds.length) return new Map();
  const { data } = await supabase
    .from('personal_friends')
    .select('name, unlinked_user_id')
    .in('unlinked_user_id', userIds)
    .throwOnError();
  return new Map(data.map(({ name, unlinked_user_id }) => [unlinked_user_id, name]));
}

/**
 * The members, with the names that the user knows for those who deleted their accounts: money may still be open. `others`
 * are people from whom the screen tells them apart, too.
 */
export function useKnownMembers(
  members: GroupMemberRecord[],
  others: readonly GroupMemberRecord[] = NOBODY,
): GroupMemberRecord[] {
  const gone = members.filter(({ profile }) => profile?.deleted_at).map(({ user_id }) => user_id);
  const { data: names } = useFocusData(() => fetchKnownNames(gone), [gone.join()], { beside: true });
  return useMemo(() => {
    const known = members.map((member) => {
      const name = names?.get(member.user_id);
      return name && member.profile ? { ...member, profile: { ...member.profile, name } } : member;
    });
    const strangers = others.filter(({ user_id }) => !members.some((member) => member.user_id === user_id));
    const named = withNames([...known, ...strangers]);
    return members.map((member, place) =>
      member.profile?.deleted_at && !names?.has(member.user_id) ? member : named[place]!,
    );
  }, [members, others, names]);
}

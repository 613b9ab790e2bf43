import { useEffect, useState } from 'react';
import { activeMembers, fetchGroupMembers } from '@/core/groups/members';
import { fetchOpenInvites } from '@/core/invitations/group-invitations';
import { fetchFriendProfiles } from '@/core/people/friendships';
import type { FoundProfile } from '@/core/people/profiles';
import { useSession } from '@/core/session/session-provider';
import { showProblem } from '@/shell/alerts';

export type Invitable = Pick<FoundProfile, 'id' | 'name' | 'username' | 'avatar_url'>;

type People = { friends: Invitable[]; members: Set<string>; invited: Set<string> };

/** The user's friends, and who is in the group or invited already; `people` is null until all are known. */
export function useInvitablePeople(groupId: string | undefined) {
  const { session, house, members } = useSession();
  const userId = session?.user.id;
  const [people, setPeople] = useState<People | null>(null);
  const [failed, setFailed] = useState(false);
  const [tries, setTries] = useState(0);

  const retry = () => setTries((count) => count + 1);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another try loads again
  useEffect(() => {
    if (!groupId || !userId) return;
    let wanted = true;
    setFailed(false);
    const load = async () => {
      const [friends, invites, group] = await Promise.all([
        fetchFriendProfiles(userId),
        fetchOpenInvites(groupId).catch(() => []),
        groupId === house?.id ? members : fetchGroupMembers(groupId),
      ]);
      if (!wanted) return;
      setPeople({
        friends,
        members: new Set(activeMembers(group).map(({ user_id }) => user_id)),
        invited: new Set(invites.flatMap(({ user_id }) => user_id ?? [])),
      });
    };
    load().catch((error) => {
      if (!wanted) return;
      setFailed(true);
      showProblem({ title: 'Couldn’t load your friends', ghost: 'person', error, retry });
    });
    return () => {
      wanted = false;
    };
  }, [groupId, userId, tries]);
  return { people, failed, retry };
}

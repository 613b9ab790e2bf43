import { useEffect, useState } from 'react';
import { activeMembers, fetchGroupMembers } from '@/core/groups/members';
import { fetchOpenInvites } from '@/core/invitations/group-invitations';
import { fetchFriendships, otherSide, sortFriendships } from '@/core/people/friendships';
import { type FoundProfile, fetchProfilesById, searchProfiles } from '@/core/people/profiles';
import { normaliseUsername, USERNAME_MIN } from '@/core/people/usernames';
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
      const [friendships, invites, group] = await Promise.all([
        fetchFriendships(),
        fetchOpenInvites(groupId).catch(() => []),
        groupId === house?.id ? members : fetchGroupMembers(groupId),
      ]);
      const ids = sortFriendships(friendships, userId).friends.map((row) => otherSide(row, userId));
      const profiles = [...(await fetchProfilesById(ids)).values()].filter(({ deleted_at }) => !deleted_at);
      if (!wanted) return;
      setPeople({
        friends: profiles.sort((a, b) => (a.name ?? '').localeCompare(b.name ?? '')),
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

const PAUSE_MS = 250;

/** Who has a username that begins so; null while that is being asked. */
export function useFoundPeople(text: string, on: boolean): Invitable[] | null {
  const query = normaliseUsername(text);
  const searches = on && query.length >= USERNAME_MIN;
  const [result, setResult] = useState<{ query: string; people: Invitable[] } | null>(null);
  useEffect(() => {
    if (!searches) return;
    let wanted = true;
    const timer = setTimeout(async () => {
      const people = await searchProfiles(query).catch(() => []);
      if (wanted) setResult({ query, people });
    }, PAUSE_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [query, searches]);
  return result?.query === query ? result.people : null;
}

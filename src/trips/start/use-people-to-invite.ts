import { useAnswer } from '@/core/data/use-answer';
import { fetchFriendProfiles } from '@/core/people/friendships';
import { useProfileSearch } from '@/core/people/use-profile-search';
import type { StampPerson } from './trip-stamp';

const RESULTS = 5;

type Card = { id: string; name?: string | null; username?: string | null; avatar_url?: string | null };

const personOf = ({ id, name, username, avatar_url }: Card): StampPerson => ({
  id,
  name: name ?? '',
  username,
  avatarUrl: avatar_url ?? null,
});

/** The user's friends by name; nobody until they are known. */
export const useFriends = (userId: string | undefined): StampPerson[] =>
  useAnswer(userId, async (id) => (await fetchFriendProfiles(id)).map(personOf)) ?? [];

/** People found by the beginning of their username, but for those who are known already. */
export function useUsernameSearch(text: string, known: ReadonlySet<string>) {
  const { active, searching, hits } = useProfileSearch(text, { pauseMs: 250 });
  const found = searching ? [] : (hits ?? []).filter(({ id }) => !known.has(id));
  return { people: found.slice(0, RESULTS).map(personOf), nobody: active && !searching && !found.length };
}

import { useEffect, useState } from 'react';
import { useAnswer } from '@/core/data/use-answer';
import { fetchFriendships, otherSide, sortFriendships } from '@/core/people/friendships';
import { fetchProfilesById, searchProfiles } from '@/core/people/profiles';
import type { StampPerson } from './trip-stamp';

const SEARCH_FROM = 3;
const SEARCH_PAUSE_MS = 250;
const RESULTS = 5;

type Card = { id: string; name?: string | null; avatar_url?: string | null };

const personOf = ({ id, name, avatar_url }: Card): StampPerson => ({
  id,
  name: name ?? '',
  avatarUrl: avatar_url ?? null,
});

/** The user's friends by name; nobody until they are known. */
export const useFriends = (userId: string | undefined): StampPerson[] =>
  useAnswer(userId, fetchFriendPeople) ?? [];

async function fetchFriendPeople(userId: string): Promise<StampPerson[]> {
  const ids = sortFriendships(await fetchFriendships(), userId).friends.map((row) => otherSide(row, userId));
  const profiles = await fetchProfilesById(ids);
  return ids
    .flatMap((id) => profiles.get(id) ?? [])
    .filter((profile) => !profile.deleted_at)
    .map(personOf)
    .sort((a, b) => a.name.localeCompare(b.name));
}

type Search = {
  open: boolean;
  text: string;
  /** The user, and whoever stands in the row already. */
  known: ReadonlySet<string>;
};

/** People found by the beginning of their username. */
export function useUsernameSearch({ open, text, known }: Search): {
  people: StampPerson[];
  nobody: boolean;
} {
  const handle = text.trim().toLowerCase().replace(/^@/, '');
  const searches = open && handle.length >= SEARCH_FROM;
  const [answer, setAnswer] = useState<{ handle: string; people: StampPerson[] } | null>(null);
  useEffect(() => {
    if (!searches) return;
    let current = true;
    const timer = setTimeout(() => {
      searchProfiles(handle)
        .then((rows) => rows.map(personOf))
        .catch((): StampPerson[] => [])
        .then((people) => current && setAnswer({ handle, people }));
    }, SEARCH_PAUSE_MS);
    return () => {
      current = false;
      clearTimeout(timer);
    };
  }, [searches, handle]);

  const answered = searches && answer?.handle === handle;
  const people = answered ? answer.people.filter(({ id }) => !known.has(id)).slice(0, RESULTS) : [];
  return { people, nobody: answered && !people.length };
}

import { useEffect, useState } from 'react';
import { type FoundProfile, searchProfiles } from '@/core/people/profiles';
import { normaliseUsername, USERNAME_MIN } from '@/core/people/usernames';
import { useSteady } from '@/ui/base/use-steady';

const PAUSE_MS = 300;

/** Finds accounts by the beginning of their username; what was found before stays until the next answer. */
export function usePeopleSearch(text: string, onError: (error: unknown, retry: () => void) => void) {
  const query = normaliseUsername(text);
  const active = query.length >= USERNAME_MIN;
  const [found, setFound] = useState<{ query: string; people: FoundProfile[]; failed?: boolean } | null>(
    null,
  );
  const [tries, setTries] = useState(0);
  const fail = useSteady((error: unknown) => onError(error, () => setTries((count) => count + 1)));

  // biome-ignore lint/correctness/useExhaustiveDependencies: each further try searches again
  useEffect(() => {
    if (!active) {
      setFound(null);
      return;
    }
    let wanted = true;
    const timer = setTimeout(async () => {
      try {
        const people = await searchProfiles(query);
        if (wanted) setFound({ query, people });
      } catch (error) {
        if (!wanted) return;
        setFound({ query, people: [], failed: true });
        fail(error);
      }
    }, PAUSE_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [query, active, fail, tries]);

  const people = found?.people ?? [];
  const finished = found?.query === query;
  return {
    query,
    active,
    people,
    waiting: active && !finished && people.length === 0,
    noMatch: active && finished && !found?.failed && people.length === 0,
  };
}

import { useEffect, useState } from 'react';
import { type FoundProfile, searchProfiles } from '@/core/people/profiles';
import { normaliseUsername, USERNAME_MIN } from '@/core/people/usernames';

const PAUSE_MS = 300;

type Answer = { term: string; hits: FoundProfile[]; failed: boolean };

/** Finds accounts by the beginning of their username, once the typing pauses. */
export function useProfileSearch(text: string, enabled = true) {
  const term = normaliseUsername(text);
  const active = enabled && term.length >= USERNAME_MIN;
  const [answer, setAnswer] = useState<Answer | null>(null);

  useEffect(() => {
    if (!active) {
      setAnswer(null);
      return;
    }
    let wanted = true;
    const timer = setTimeout(async () => {
      const next = await searchProfiles(term).then(
        (hits) => ({ term, hits, failed: false }),
        () => ({ term, hits: [], failed: true }),
      );
      if (wanted) setAnswer(next);
    }, PAUSE_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [term, active]);

  return {
    term,
    active,
    /** Null until something has been found; what was found before stays until the next answer. */
    hits: active ? (answer?.hits ?? null) : null,
    searching: active && answer?.term !== term,
    failed: active && answer?.failed === true,
  };
}

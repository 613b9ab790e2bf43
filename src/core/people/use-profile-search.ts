import { useEffect, useState } from 'react';
import { useSteady } from '@/ui/base/use-steady';
import { type FoundProfile, searchProfiles } from './profiles';
import { normaliseUsername, USERNAME_MIN } from './usernames';

type Answer = { term: string; hits: FoundProfile[]; failed: boolean };

type Options = {
  enabled?: boolean;
  /** How long the typing pauses before it is searched for. */
  pauseMs?: number;
  onFail?: (error: unknown, retry: () => void) => void;
};

/** Finds accounts by the beginning of their username, once the typing pauses. */
export function useProfileSearch(text: string, { enabled = true, pauseMs = 300, onFail }: Options = {}) {
  const term = normaliseUsername(text);
  const active = enabled && term.length >= USERNAME_MIN;
  const [answer, setAnswer] = useState<Answer | null>(null);
  const [tries, setTries] = useState(0);
  const fail = useSteady((error: unknown) => onFail?.(error, () => setTries((count) => count + 1)));

  // biome-ignore lint/correctness/useExhaustiveDependencies: each further try searches again
  useEffect(() => {
    if (!active) {
      setAnswer(null);
      return;
    }
    let wanted = true;
    const timer = setTimeout(async () => {
      try {
        const hits = await searchProfiles(term);
        if (wanted) setAnswer({ term, hits, failed: false });
      } catch (error) {
        if (!wanted) return;
        setAnswer({ term, hits: [], failed: true });
        fail(error);
      }
    }, pauseMs);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [term, active, pauseMs, fail, tries]);

  const searching = active && answer?.term !== term;
  const hits = active ? (answer?.hits ?? null) : null;
  const failed = active && answer?.failed === true;
  return {
    term,
    active,
    /** Null until something has been found; what was found before stays until the next answer. */
    hits,
    searching,
    failed,
    /** The search has ended, and there is nobody. */
    nobody: active && !searching && !failed && !hits?.length,
  };
}

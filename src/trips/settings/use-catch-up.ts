import { useCallback, useEffect, useRef } from 'react';
import type { LoadedGroup } from '@/core/groups/use-group';
import type { GroupRecord } from '@/core/records';
import { showProblem } from '@/shell/alerts';

/** Loads the trip anew after a step that is saved, and says so when only the page could not follow. */
export function useCatchUp({
  trip,
  error,
  refresh,
}: Pick<LoadedGroup, 'error' | 'refresh'> & { trip: GroupRecord }) {
  const saved = useRef(false);
  const catchUp = useCallback(async () => {
    saved.current = true;
    await refresh();
  }, [refresh]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every new record is the answer that was waited for
  useEffect(() => {
    saved.current = false;
  }, [trip]);
  useEffect(() => {
    if (!error || !saved.current) return;
    saved.current = false;
    showProblem({
      title: 'Couldn’t update the page',
      message: 'The change is saved. Only this page is behind.',
      ghost: 'trip',
      error,
      retry: () => void catchUp(),
    });
  }, [error, catchUp]);
  return catchUp;
}

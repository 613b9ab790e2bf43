/*
 * Loads a house's rosters with their completions and lets a roster be ticked or unticked for its
 * current period. A press is first noted in `pending`, which `completionOf` puts before the loaded
 * data, so the screen changes before the backend answers. After saving, the data is loaded again
 * and the note removed; on failure the note goes at once and the stored state shows again.
 */
import { useState } from 'react';
import { useFocusData } from '@/core/data/use-focus-data';
import { showProblem } from '@/shell/alerts';
import { currentPeriod } from './board-words';
import {
  fetchRosterCompletions,
  fetchRosters,
  type RosterCompletionRecord,
  type RosterRecord,
  tickRoster,
  untickRoster,
} from './roster-data';

/** The house's rosters with what is done of their present duties; each tick shows at once. */
export function useRosterBoard(houseId: string, viewerId: string, today: string) {
  // One after the other, because the completions are asked for by the ids of the rosters.
  const loader = useFocusData(async () => {
    const rosters = await fetchRosters(houseId);
    return { rosters, completions: await fetchRosterCompletions(rosters.map(({ id }) => id)) };
  }, [houseId]);
  /** What is being saved, by roster: a tick or its end. */
  const [pending, setPending] = useState<ReadonlyMap<string, boolean>>(new Map());

  // Only a completion of the period that holds `today` counts, so a tick lapses by itself when the
  // next period begins.
  const storedOf = (roster: RosterRecord) =>
    loader.data?.completions.find(
      ({ roster_id, period_index }) =>
        roster_id === roster.id && period_index === currentPeriod(roster, today),
    );

  // Without a pending change the stored record counts. A pending untick hides it; a pending tick
  // shows it or, if there is none yet, a made-up record in the viewer's name.
  function completionOf(roster: RosterRecord): RosterCompletionRecord | undefined {
    const ticked = pending.get(roster.id);
    if (ticked === undefined) return storedOf(roster);
    if (!ticked) return undefined;
    return (
      storedOf(roster) ?? {
        id: `pending-${roster.id}`,
        roster_id: roster.id,
        period_index: currentPeriod(roster, today),
        completed_by: viewerId,
      }
    );
  }

  async function toggleDone(roster: RosterRecord): Promise<void> {
    // One change at a time for each roster; others can be ticked meanwhile.
    if (pending.has(roster.id)) return;
    const stored = storedOf(roster);
    // Works from the latest map, so that changes pending for other rosters are kept.
    const settled = () => setPending((all) => new Map([...all].filter(([id]) => id !== roster.id)));
    setPending((all) => new Map(all).set(roster.id, !stored));
    try {
      if (stored) await untickRoster(stored.id);
      else await tickRoster(roster.id, currentPeriod(roster, today), viewerId);
    } catch (error) {
      settled();
      showProblem({
        title: stored ? 'Couldn’t untick that chore' : 'Couldn’t tick that chore',
        ghost: 'checklist',
        nothingChanged: true,
        error,
        retry: () => void toggleDone(roster),
      });
      return;
    }
    // The note is removed only after the reload; the other way round, the old state would show for
    // a moment.
    await loader.refresh();
    settled();
  }

  return {
    rosters: loader.data?.rosters ?? null,
    failed: loader.error !== null,
    refreshing: loader.refreshing,
    reload: loader.pullToRefresh,
    completionOf,
    toggleDone,
  };
}

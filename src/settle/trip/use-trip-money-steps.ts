import { type Href, router } from 'expo-router';
import { useState } from 'react';
import { reloaded } from '@/core/data/reloaded';
import type { FocusData } from '@/core/data/use-focus-data';
import { worded } from '@/core/error-words';
import { NOTHING_CHANGED } from '@/core/problems';
import type { GroupRecord } from '@/core/records';
import { track } from '@/core/statistics/usage-statistics';
import { showProblem } from '@/shell/alerts';
import { useConfirm } from '@/shell/confirm';
import { maybeAskForRating } from '@/shell/rating/maybe-ask-for-rating';
import { endTrip, reopenTripNow, tripErrorMessage } from '@/trips';
import { lockInSettlement, recalculateTripSettlement } from '../settlements/settlement-data';

/** The step whose stamp is to drop onto the card next. */
export type Landing = 'TRIP ENDED' | 'SETTLED' | 'CLOSED';

type Screen = {
  load: Pick<FocusData<unknown>, 'renewed'>;
  setLanding: (landing: Landing | null) => void;
};

/** What can be done to a trip's money as a whole. */
export function useTripMoneySteps(trip: GroupRecord, { load, setLanding }: Screen) {
  const confirm = useConfirm();
  const [running, setRunning] = useState<Landing | null>(null);
  /** What runs went through; the screen catches up. */
  const [done, setDone] = useState(false);
  const catchUp = () => reloaded(load);
  const withWords = (step: () => Promise<void>) => () =>
    worded(step(), tripErrorMessage).catch((error) => {
      // It may have gone through all the same.
      void catchUp();
      throw error;
    });
  const record = (step: 'locked_in' | 'recalculated') =>
    track('settle_up_recorded', { context: 'trip', step, trip_id: trip.id });

  /** Runs a step that was held for; the control stays busy until the screen shows what came of it. */
  async function commit(
    landing: Landing,
    step: () => Promise<void>,
    problem: { title: string; ghost: 'trip' | 'balance' },
  ): Promise<void> {
    setRunning(landing);
    setLanding(landing);
    try {
      await step();
      setDone(true);
      await load.renewed();
    } catch (error) {
      setLanding(null);
      // Either it went through all the same, or somebody else has changed what the screen shows.
      void catchUp();
      showProblem({
        ...problem,
        plain: tripErrorMessage(error),
        error,
        nothingChanged: NOTHING_CHANGED,
        retry: () => void commit(landing, step, problem),
      });
    }
    setRunning(null);
    setDone(false);
  }

  const end = () =>
    commit('TRIP ENDED', async () => void (await endTrip(trip.id)), {
      title: 'Couldn’t end the trip',
      ghost: 'trip',
    });

  const lockIn = () =>
    commit(
      'SETTLED',
      async () => {
        if (!(await lockInSettlement(trip.id))) return;
        record('locked_in');
        maybeAskForRating('locked_in');
      },
      { title: 'Couldn’t settle up the trip', ghost: 'balance' },
    );

  async function recalculate(): Promise<void> {
    const run = withWords(async () => {
      await recalculateTripSettlement(trip.id);
      record('recalculated');
    });
    if (await confirm('trip.recalculate', {}, { run })) await catchUp();
  }

  async function reopen(): Promise<void> {
    const run = withWords(() => reopenTripNow(trip));
    if (!(await confirm('trip.reopen', { groupType: 'trip' }, { run }))) return;
    await catchUp();
    router.replace(`/trip/${trip.id}` as Href);
  }

  return { running, done, end, lockIn, recalculate, reopen };
}

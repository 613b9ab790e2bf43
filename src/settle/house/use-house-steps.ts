import { useState } from 'react';
import { reloaded } from '@/core/data/reloaded';
import type { FocusData } from '@/core/data/use-focus-data';
import { failureWords, isNetworkError, NOTHING_CHANGED, WordedError } from '@/core/problems';
import type { SettlementRecord } from '@/core/records';
import { track } from '@/core/statistics/usage-statistics';
import { OPEN_KEY } from '@/money/settle-periods';
import { showProblem } from '@/shell/alerts';
import { useConfirm } from '@/shell/confirm';
import { maybeAskForRating } from '@/shell/rating/maybe-ask-for-rating';
import { lockInSettlement, reopenSettlement } from '../settlements/settlement-data';

type Screen = {
  load: Pick<FocusData<unknown>, 'refresh' | 'renewed'>;
  /** Shows a period; null for the one that shows by itself. */
  choose: (key: string | null) => void;
  setStampDrops: (drops: boolean) => void;
};

/** What can be done to a period as a whole. */
export function useHouseSteps(houseId: string, { load, choose, setStampDrops }: Screen) {
  const confirm = useConfirm();
  const [lockingIn, setLockingIn] = useState(false);
  const [lockedIn, setLockedIn] = useState(false);
  const record = (step: 'locked_in' | 'reopened') =>
    track('settle_up_recorded', { context: 'house', step, house_id: houseId });

  async function lockIn(): Promise<void> {
    setLockingIn(true);
    setStampDrops(true);
    try {
      const settlementId = await lockInSettlement(houseId);
      setLockedIn(true);
      if (settlementId) {
        record('locked_in');
        maybeAskForRating('locked_in');
      }
      // Offered again before the screen shows it, the step would seem undone.
      await load.renewed();
      // One whose payments were all made before it was reopened is paid up at once.
      choose(settlementId);
    } catch (error) {
      setStampDrops(false);
      // Either it went through all the same, or somebody else has changed what the screen shows.
      void load.refresh();
      showProblem({
        title: 'Couldn’t lock in the settle-up',
        error,
        ghost: 'balance',
        nothingChanged: NOTHING_CHANGED,
        retry: () => void lockIn(),
      });
    }
    setLockingIn(false);
    setLockedIn(false);
  }

  async function reopen(settlement: SettlementRecord): Promise<void> {
    const transfers = settlement.settlement_transfers ?? [];
    const run = async () => {
      try {
        await reopenSettlement(settlement.id);
      } catch (error) {
        // It may have gone through all the same.
        void load.refresh();
        if (isNetworkError(error)) throw error;
        throw new WordedError(failureWords(error, 'Couldn’t reopen this period.'), error);
      }
      record('reopened');
    };
    const count = transfers.filter(({ status }) => status === 'paid' || status === 'received').length;
    if (!(await confirm('settlement.reopen', { count }, { run }))) return;
    await reloaded(load);
    choose(OPEN_KEY);
  }

  return { lockIn, lockingIn, lockedIn, reopen };
}

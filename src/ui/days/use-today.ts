import { useSyncExternalStore } from 'react';
import { todayStr } from '@/money/dates';
import { onComingBack } from '@/platform/app-front';

const MINUTE_MS = 60_000;

/** A timer for midnight itself would stand still while the phone sleeps. */
function watchClock(look: () => void): () => void {
  const timer = setInterval(look, MINUTE_MS);
  const stop = onComingBack(look);
  return () => {
    clearInterval(timer);
    stop();
  };
}

const today = () => todayStr();

/** Today, which is another day once midnight has passed over an open screen. */
export const useToday = (): string => useSyncExternalStore(watchClock, today, today);

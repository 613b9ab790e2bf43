import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { onComingBack } from '@/platform/app-front';

const EVERY_MS = 30_000;

/** `failed` while there is nothing to show, since the first load has. */
export type ChatPhase = 'loading' | 'loaded' | 'failed' | 'notFound';

/** What was loaded before stays. */
export const failedLoad = (phase: ChatPhase): ChatPhase => (phase === 'loading' ? 'failed' : phase);

/** Loads at once and then again and again, as long as somebody looks at the screen. */
export function usePolling(load: () => Promise<void>): void {
  useFocusEffect(
    useCallback(() => {
      void load();
      const timer = setInterval(() => void load(), EVERY_MS);
      const stopListening = onComingBack(() => void load());
      return () => {
        clearInterval(timer);
        stopListening();
      };
    }, [load]),
  );
}

import * as Updates from 'expo-updates';
import { useEffect } from 'react';
import { onComingBack } from '@/platform/app-front';
import { afterInteractions } from '@/ui/base/after-interactions';

export const OTA_FIRST_CHECK_DELAY_MS = 2000;
export const OTA_MIN_GAP_MS = 600_000;

/** Fetches newer versions of the app's code in the background; each takes effect at the next start. */
export function useOtaUpdates(): void {
  useEffect(() => {
    if (!Updates.isEnabled) return;
    let busy = false;
    let lastStart = 0;

    const check = async () => {
      if (busy || Date.now() - lastStart < OTA_MIN_GAP_MS) return;
      busy = true;
      lastStart = Date.now();
      try {
        const { isAvailable } = await Updates.checkForUpdateAsync();
        if (isAvailable) await Updates.fetchUpdateAsync();
      } catch {
        // The next return to the app tries again.
      }
      busy = false;
    };

    let timer: ReturnType<typeof setTimeout> | undefined;
    const idle = afterInteractions(() => {
      timer = setTimeout(check, OTA_FIRST_CHECK_DELAY_MS);
    });
    const stopListening = onComingBack(() => void check());
    return () => {
      idle.cancel();
      clearTimeout(timer);
      stopListening();
    };
  }, []);
}

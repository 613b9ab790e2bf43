import { useCallback, useRef, useState } from 'react';

/**
 * For steps of which one runs at a time: a call while another runs does nothing. `busy` is there to be shown; the guard
 * itself does not wait for it, since a second press may come before the next drawing.
 */
export function useOneAtATime(): {
  busy: boolean;
  oneAtATime: (step: () => Promise<unknown>) => Promise<void>;
} {
  const running = useRef(false);
  const [busy, setBusy] = useState(false);
  const oneAtATime = useCallback(async (step: () => Promise<unknown>) => {
    if (running.current) return;
    running.current = true;
    setBusy(true);
    try {
      await step();
    } finally {
      running.current = false;
      setBusy(false);
    }
  }, []);
  return { busy, oneAtATime };
}

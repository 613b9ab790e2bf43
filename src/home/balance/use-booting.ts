import { useEffect, useState } from 'react';
import { type Boot, mustWait } from './must-wait';

/** How long a house's balance waits for those that arrive later. */
const HOLD_MS = 1200;

/** Whether the balance card still shows its skeleton. Once over, that stays over. */
export function useBooting({
  loadOver,
  ...boot
}: Boot & { /** With or without success. */ loadOver: boolean }): boolean {
  const [held, setHeld] = useState(false);
  const [booted, setBooted] = useState(false);
  useEffect(() => {
    if (!loadOver) return;
    const timer = setTimeout(() => setHeld(true), HOLD_MS);
    return () => clearTimeout(timer);
  }, [loadOver]);
  const waits = mustWait({ ...boot, held });
  if (!waits && !booted) setBooted(true);
  return waits && !booted;
}

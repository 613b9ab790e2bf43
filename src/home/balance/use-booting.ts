import { useEffect, useState } from 'react';

/** How long a house's balance waits for those that arrive later. */
const HOLD_MS = 1200;

type Boot = {
  /** The main data: there, or at least its load over. */
  hasData: boolean;
  loadOver: boolean;
  hasHouse: boolean;
  /** Undefined until read. */
  storedKey: string | null | undefined;
  /** Balances with friends or on trips are still to come. */
  sidePending: boolean;
};

export function mustWait({
  hasData,
  hasHouse,
  storedKey,
  sidePending,
  held,
}: Omit<Boot, 'loadOver'> & { /** The hold is over. */ held: boolean }): boolean {
  if (!hasData || storedKey === undefined) return true;
  if (!sidePending) return false;
  return !hasHouse || (!held && storedKey !== 'house');
}

/** Whether the balance card still shows its skeleton. Once over, that stays over. */
export function useBooting({ loadOver, ...boot }: Boot): boolean {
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

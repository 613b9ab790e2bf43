import { useEffect } from 'react';
import type { PickedAddress } from '@/core/address';
import { createSharedValue } from '@/core/data/shared-value';
import { whenSessionEnds } from '@/core/session/session-end';
import { useSession } from '@/core/session/session-provider';
import { recall, remember } from '@/platform/plain-store';

// What the steps of the first run hand to each other.

let address: PickedAddress | null = null;

export function setPickedAddress(picked: PickedAddress | null): void {
  address = picked;
}
export const pickedAddress = () => address;

const INTENT_KEY = 'hovi:first-run-join:v1';
/** Null until it has been read. */
let joinIntent: boolean | null = null;

/** Remembers, also through a restart, that the user means to join an existing house. */
export async function setJoinIntent(intent: boolean): Promise<void> {
  joinIntent = intent;
  await remember(INTENT_KEY, intent ? '1' : null);
}

export const joinIntentNow = () => joinIntent === true;

export async function readJoinIntent(): Promise<boolean> {
  if (joinIntent !== null) return joinIntent;
  const stored = await recall(INTENT_KEY);
  joinIntent ??= stored === '1';
  return joinIntent;
}
// So that it is known by the time the first page opens.
void readJoinIntent();

const houseSetupHeld = createSharedValue(false);

/** Keeps the gate from leading the user away while they set up or join a house. */
export const holdHouseSetup = houseSetupHeld.set;
export const useHouseSetupHeld = houseSetupHeld.useValue;

const HOUSE_AGAIN_MS = 2000;

/**
 * For the last screen of setting up or joining: the gate leads on once it has gone. Until then the new house is loaded,
 * again and again if need be: whoever has none yet by then would be asked to set one up.
 */
export function useHoldsHouseSetup(newHouseId: string | null): void {
  useEffect(() => {
    holdHouseSetup(true);
    return () => holdHouseSetup(false);
  }, []);

  const { house, refreshHouse } = useSession();
  const missing = newHouseId !== null && house?.id !== newHouseId;
  useEffect(() => {
    if (!missing) return;
    void refreshHouse();
    const timer = setInterval(() => void refreshHouse(), HOUSE_AGAIN_MS);
    return () => clearInterval(timer);
  }, [missing, refreshHouse]);
}

// The next account on this phone begins its own first run.
whenSessionEnds(() => {
  setPickedAddress(null);
  void setJoinIntent(false);
  holdHouseSetup(false);
});

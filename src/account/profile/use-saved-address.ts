/*
 * Reads the user's address on mount and again on reload, and tells loading, ready and failed
 * apart.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { PickedAddress } from '@/core/address';
import { fetchProfileAddress } from '@/core/people/home-address';

type SavedAddress = { status: 'loading' | 'ready' | 'failed'; address: PickedAddress | null };

/** The user's own address. It is read once: coming back to the screen must not change what is being edited. */
export function useSavedAddress(userId: string): SavedAddress & { reload: () => void } {
  const [saved, setSaved] = useState<SavedAddress>({ status: 'loading', address: null });
  // Number of the newest load. If a reload starts turn 2 while turn 1 is under way, the answer to
  // turn 1 is dropped.
  const latest = useRef(0);

  const load = useCallback(async () => {
    latest.current += 1;
    const turn = latest.current;
    // A failure becomes a status too, so load can be called without a catch.
    const answer = await fetchProfileAddress(userId).then(
      (address): SavedAddress => ({ status: 'ready', address }),
      (): SavedAddress => ({ status: 'failed', address: null }),
    );
    if (turn === latest.current) setSaved(answer);
  }, [userId]);

  useEffect(() => {
    void load();
    return () => {
      // Outdates a load still under way when the screen goes or the user id changes.
      latest.current += 1;
    };
  }, [load]);

  return {
    ...saved,
    reload: () => {
      setSaved({ status: 'loading', address: null });
      void load();
    },
  };
}

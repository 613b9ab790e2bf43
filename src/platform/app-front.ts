import { useEffect, useState } from 'react';
import { AppState } from 'react-native';

/** Runs a step each time somebody comes back to the app; what it answers ends that. */
export function onComingBack(step: () => void): () => void {
  const change = AppState.addEventListener('change', (state) => {
    if (state === 'active') step();
  });
  return () => change.remove();
}

/** False in the background, but not under a passing dialog of the system. */
export function useAppActive(): boolean {
  const [active, setActive] = useState(() => AppState.currentState !== 'background');
  useEffect(() => {
    const change = AppState.addEventListener('change', (state) => setActive(state !== 'background'));
    return () => change.remove();
  }, []);
  return active;
}

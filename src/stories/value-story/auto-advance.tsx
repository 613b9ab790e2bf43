import { useEffect, useRef, useState } from 'react';
import { AccessibilityInfo, Platform } from 'react-native';
import { useAppActive, useBeats, useStill } from '@/welcome/story-kit';

/** Goes on when a scene's time is over; key it by the scene. Holding the scene keeps the time that was used. */
export function AutoAdvance({ ms, held, onOver }: { ms: number; held: boolean; onOver: () => void }) {
  const still = useStill();
  const appActive = useAppActive();
  const readAloud = useScreenReader();
  const [beats] = useState([ms]);
  const over = useBeats(beats, held || !appActive || readAloud) > 0 && !still;

  const latest = useRef(onOver);
  useEffect(() => {
    latest.current = onOver;
  });
  useEffect(() => {
    if (over) latest.current();
  }, [over]);
  return null;
}

/** Browsers can't tell, and may always answer yes: there it counts as no. */
function useScreenReader(): boolean {
  const [on, setOn] = useState(false);
  useEffect(() => {
    if (Platform.OS === 'web') return;
    AccessibilityInfo.isScreenReaderEnabled().then(setOn, () => {});
    const change = AccessibilityInfo.addEventListener('screenReaderChanged', setOn);
    return () => change.remove();
  }, []);
  return on;
}

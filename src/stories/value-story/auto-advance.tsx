import { useEffect, useRef, useState } from 'react';
import { AccessibilityInfo, Platform } from 'react-native';
import { useStill } from '@/first-run/story-kit';

/** A scene that was held to its end still gets this part of its time. */
const LEAST_LEFT = 0.02;

type AutoAdvanceProps = { ms: number; paused: boolean; onOver: () => void };

/** Goes on when a scene's time is over; key it by the scene. A pause keeps the time that was used. */
export function AutoAdvance({ ms, paused, onOver }: AutoAdvanceProps) {
  const still = useStill();
  const readAloud = useScreenReader();
  const running = !paused && !still && !readAloud;
  const used = useRef(0);
  const latest = useRef(onOver);
  useEffect(() => {
    latest.current = onOver;
  });

  useEffect(() => {
    if (!running) return;
    const begun = performance.now() - used.current;
    const timer = setTimeout(() => latest.current(), ms - used.current);
    return () => {
      clearTimeout(timer);
      used.current = Math.min(performance.now() - begun, (1 - LEAST_LEFT) * ms);
    };
  }, [running, ms]);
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

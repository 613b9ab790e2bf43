import { useEffect, useRef } from 'react';
import { useStill } from '@/first-run/story-kit';
import { isAssisted } from '@/platform/assisted';

/** A scene that was held to its end still gets this part of its time. */
const LEAST_LEFT = 0.02;

type AutoAdvanceProps = { ms: number; paused: boolean; onOver: () => void };

/**
 * Goes on when a scene's time is over; key it by the scene. A pause keeps the time that was used. Whoever listens, or
 * goes by keyboard, turns the scenes themselves.
 */
export function AutoAdvance({ ms, paused, onOver }: AutoAdvanceProps) {
  const still = useStill();
  const running = !paused && !still;
  const used = useRef(0);
  const latest = useRef(onOver);
  useEffect(() => {
    latest.current = onOver;
  });

  useEffect(() => {
    if (!running) return;
    const begun = performance.now() - used.current;
    const timer = setTimeout(() => !isAssisted() && latest.current(), ms - used.current);
    return () => {
      clearTimeout(timer);
      used.current = Math.min(performance.now() - begun, (1 - LEAST_LEFT) * ms);
    };
  }, [running, ms]);
  return null;
}

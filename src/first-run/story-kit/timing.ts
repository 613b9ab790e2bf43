import { type ReactNode, useEffect, useRef, useState } from 'react';
import { duration, reduceMotion } from '@/ui/base/motion';
import { useCountUp } from '@/ui/base/use-count-up';

/** Whether the phone asked for less movement when this component was first shown. */
export function useStill(): boolean {
  const [still] = useState(reduceMotion);
  return still;
}

/**
 * Steps a scene through its moments: how many of the offsets (milliseconds from the scene's start, rising) have
 * passed. A pause keeps the time that was used. Pass the same list at every drawing.
 */
export function useBeats(offsets: readonly number[], paused = false): number {
  const still = useStill();
  const [count, setCount] = useState(0);
  const used = useRef(0);

  useEffect(() => {
    const next = offsets[count];
    if (still || paused || next === undefined) return;
    const before = used.current;
    const begun = Date.now();
    const timer = setTimeout(() => {
      used.current = next;
      setCount(count + 1);
    }, next - before);
    return () => {
      clearTimeout(timer);
      used.current = Math.max(used.current, Math.min(next, before + Date.now() - begun));
    };
  }, [still, offsets, count, paused]);

  return still ? offsets.length : count;
}

/** The number to show now, on its way to the target once `go` is set. */
export function useCount(target: number, start: number, go: boolean, ms: number = duration.slow): number {
  const still = useStill();
  return useCountUp(go || still ? target : start, still ? 0 : ms);
}

type CountedProps = {
  to: number;
  from?: number;
  go: boolean;
  ms?: number;
  children: (value: number) => ReactNode;
};

/** A figure on its way to another one. It draws itself anew for each step, and nothing around it. */
export const Counted = ({ to, from = 0, go, ms, children }: CountedProps) =>
  children(useCount(to, from, go, ms));

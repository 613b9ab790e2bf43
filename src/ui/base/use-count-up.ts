import { useEffect, useRef, useState } from 'react';
import { duration, reduceMotion } from './motion';

/** The number to show now, on its way from the last value to this one. The first value shows at once. */
export function useCountUp(value: number, time: number = duration.base): number {
  const [shown, setShown] = useState(value);
  const lastTarget = useRef(value);
  const jump = time <= 0 || reduceMotion();
  if (jump && !Object.is(shown, value)) setShown(value);

  useEffect(() => {
    const from = lastTarget.current;
    if (jump || from === value) {
      lastTarget.current = value;
      return;
    }
    let frame = 0;
    let begun: number | undefined;
    const step = (now: number) => {
      begun ??= now;
      const part = Math.min(1, (now - begun) / time);
      setShown(part === 1 ? value : from + (value - from) * (1 - (1 - part) ** 3));
      if (part < 1) frame = requestAnimationFrame(step);
      else lastTarget.current = value;
    };
    frame = requestAnimationFrame(step);
    return () => {
      cancelAnimationFrame(frame);
      // The next count starts from where this one was going, so a figure never counts from a passing value.
      lastTarget.current = value;
    };
  }, [value, time, jump]);

  return jump ? value : shown;
}

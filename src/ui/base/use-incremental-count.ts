import { startTransition, useEffect, useState } from 'react';
import { afterInteractions } from './after-interactions';
import { duration } from './motion';

/**
 * How many items of a long list to draw now: the first ones at once, the rest in steps as the app falls idle. A new
 * key starts over.
 */
export function useIncrementalCount(total: number, first: number, step = first, key = ''): number {
  const [drawn, setDrawn] = useState({ count: first, key });
  const current = drawn.key === key ? drawn : { count: first, key };
  if (current !== drawn) setDrawn(current);
  const { count } = current;

  useEffect(() => {
    if (count >= total) return;
    let idle: ReturnType<typeof afterInteractions> | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stop = () => {
      idle?.cancel();
      clearTimeout(timer);
    };
    const grow = () => {
      stop();
      // Drawn bit by bit: the app answers touches in between.
      startTransition(() => setDrawn((now) => (now.key === key ? { count: now.count + step, key } : now)));
    };
    idle = afterInteractions(grow);
    timer = setTimeout(grow, duration.base);
    return stop;
  }, [count, total, step, key]);

  return Math.min(count, total);
}

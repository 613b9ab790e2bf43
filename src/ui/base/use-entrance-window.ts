import { useEffect, useState } from 'react';
import { duration, reduceMotion } from './motion';

/**
 * For the items that stand when a screen opens: gives each index its entrance delay, and null once the first moments
 * are over, so that later items appear at once.
 */
export function useEntranceWindow(active: boolean, max = 8, step = 30): (index: number) => number | null {
  const [closed, setClosed] = useState(false);
  const open = active && !closed && !reduceMotion();
  useEffect(() => {
    if (!open) return;
    const timer = setTimeout(() => setClosed(true), duration.base + max * step);
    return () => clearTimeout(timer);
  }, [open, max, step]);
  return (index) => (open ? Math.min(index, max - 1) * step : null);
}

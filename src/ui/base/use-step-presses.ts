import { useEffect, useState } from 'react';

/** So soon after a step has come, a press is the second half of one that was meant for the step before. */
const DOUBLE_PRESS_MS = 300;

/** For the style of a page that a press brings in place of another: it keeps presses off each new step at first. */
export function useStepPresses(step = ''): { pointerEvents: 'none' | 'auto' } {
  const [pressable, setPressable] = useState<string | null>(null);
  useEffect(() => {
    const timer = setTimeout(() => setPressable(step), DOUBLE_PRESS_MS);
    return () => clearTimeout(timer);
  }, [step]);
  return { pointerEvents: pressable === step ? 'auto' : 'none' };
}

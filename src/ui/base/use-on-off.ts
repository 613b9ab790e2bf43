import { useEffect, useRef } from 'react';
import { type SharedValue, useSharedValue, withTiming } from 'react-native-reanimated';
import { duration, motion, reduceMotion } from './motion';

/** 1 while something is on and 0 while it is off, and on its way there after a change. */
export function useOnOff(on: boolean, time: number = duration.base): SharedValue<number> {
  const progress = useSharedValue(on ? 1 : 0);
  const shown = useRef(on);
  useEffect(() => {
    if (shown.current === on) return;
    shown.current = on;
    const end = on ? 1 : 0;
    progress.value = reduceMotion() ? end : withTiming(end, motion.timing(time));
  }, [on, time, progress]);
  return progress;
}

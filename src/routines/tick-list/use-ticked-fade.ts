import { useEffect, useRef } from 'react';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { motion, reduceMotion } from '@/ui/base/motion';

/** The style of a row's text, which steps back once the row is done. */
export function useTickedFade(done: boolean) {
  const fade = useSharedValue(done ? 1 : 0);
  const shown = useRef(done);
  useEffect(() => {
    if (shown.current === done) return;
    shown.current = done;
    const target = done ? 1 : 0;
    fade.value = reduceMotion() ? target : withTiming(target, motion.timing());
  }, [done, fade]);
  return useAnimatedStyle(() => ({ opacity: 1 - 0.45 * fade.value }));
}

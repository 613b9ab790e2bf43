import { useCallback, useEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { hapticSelect, hapticToggle } from '@/platform/haptics';
import { space } from '@/ui';
import { motion, ms, reduceMotion } from '@/ui/base/motion';
import { FEED, FEED_END, FEED_TICKS, OVERSHOOT } from './feed-steps';

/** Far above any screen, until the paper's height is known. */
const OUT_OF_SIGHT = -10_000;
/** By then the actions are there, whatever became of the paper. */
const FALLBACK_MS = 6000;

/** Feeds the paper down once it is laid out, and then lets the actions appear; without a paper they come by themselves. */
export function usePaperFeed(failed: boolean) {
  const offset = useSharedValue(reduceMotion() ? 0 : OUT_OF_SIGHT);
  const opacity = useSharedValue(0);
  const [ready, setReady] = useState(false);
  const begun = useRef(false);
  const timers = useTimers();

  const showActions = useCallback(() => {
    setReady(true);
    opacity.value = withTiming(1, motion.timing(ms(motion.base)));
  }, [opacity]);

  const goOnWithout = useCallback(() => {
    if (begun.current) return;
    begun.current = true;
    showActions();
  }, [showActions]);

  useEffect(() => timers.after(FALLBACK_MS, goOnWithout), [timers, goOnWithout]);
  useEffect(() => {
    if (failed) goOnWithout();
  }, [failed, goOnWithout]);

  function onPaperLayout({ nativeEvent: { layout } }: LayoutChangeEvent): void {
    if (begun.current) {
      // A paper that comes late stands there at once.
      if (offset.value === OUT_OF_SIGHT) offset.value = 0;
      return;
    }
    begun.current = true;
    if (reduceMotion()) {
      offset.value = 0;
      showActions();
      return;
    }
    const start = -(layout.height + space[6]);
    offset.value = start;
    offset.value = withSequence(
      ...FEED.map(({ left, ms: time }) =>
        withTiming(left ? start * left : OVERSHOOT, { duration: time, easing: Easing.inOut(Easing.quad) }),
      ),
      withSpring(0, motion.spring),
    );
    for (const at of FEED_TICKS) timers.after(at, hapticSelect);
    timers.after(FEED_END, hapticToggle);
    timers.after(FEED_END + motion.base, showActions);
  }

  return {
    ready,
    onPaperLayout,
    paperStyle: useAnimatedStyle(() => ({ transform: [{ translateY: offset.value }] })),
    actionsStyle: useAnimatedStyle(() => ({ opacity: opacity.value })),
  };
}

/** Timers that end with the screen. */
function useTimers() {
  const [timers] = useState(() => {
    const running = new Set<ReturnType<typeof setTimeout>>();
    return {
      after: (time: number, action: () => void): void => void running.add(setTimeout(action, time)),
      clear: () => running.forEach((timer) => void clearTimeout(timer)),
    };
  });
  useEffect(() => timers.clear, [timers]);
  return timers;
}

import { useEffect, useState } from 'react';
import {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { reduceMotion } from '@/ui/motion';

/** The smallest scale of a drifting photo: it covers its frame wherever it goes. */
export const DRIFT_OVERSCAN = 1.06;
export const DRIFT_CYCLE_MS = 56_000;

/** All drifting photos move in step, also those of screens that open later. */
const EPOCH = Date.now();

/** Where a photo stands when a part of the cycle, from 0 to 1, has passed. */
export function driftAt(phase: number) {
  'worklet';
  const leg = phase < 0.5 ? 2 * phase : 2 - 2 * phase;
  const eased = 0.5 - 0.5 * Math.cos(Math.PI * leg);
  return { scale: DRIFT_OVERSCAN + 0.05 * eased, x: -9 + 18 * eased, y: 5 - 10 * eased };
}

/** A slow pan and zoom, out and back, for a view that fills its frame. */
export function useKenBurns() {
  const [still] = useState(reduceMotion);
  const phase = useSharedValue(0);

  useEffect(() => {
    if (still) return;
    const passed = ((Date.now() - EPOCH) % DRIFT_CYCLE_MS) / DRIFT_CYCLE_MS;
    const toEnd = (duration: number) => withTiming(1, { duration, easing: Easing.linear });
    const again = withSequence(withTiming(0, { duration: 0 }), toEnd(DRIFT_CYCLE_MS));
    phase.value = passed;
    phase.value = withSequence(toEnd((1 - passed) * DRIFT_CYCLE_MS), withRepeat(again, -1));
    return () => cancelAnimation(phase);
  }, [still, phase]);

  return useAnimatedStyle(() => {
    if (still) return {};
    const { scale, x, y } = driftAt(phase.value);
    return { transform: [{ scale }, { translateX: x }, { translateY: y }] };
  });
}

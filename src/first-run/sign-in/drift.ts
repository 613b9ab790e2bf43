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
import { reduceMotion } from '@/ui/base/motion';
import { driftAt } from './photo-geometry';

const DRIFT_CYCLE_MS = 56_000;

/** All drifting photos move in step, also those of screens that open later. */
const EPOCH = Date.now();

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

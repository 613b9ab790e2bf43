import { useCallback, useEffect, useState } from 'react';
import {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { motion, reduceMotion } from '@/ui/base/motion';

const PULSE_LOW = 0.62;
const PULSE = { duration: 620, easing: Easing.inOut(Easing.quad) };

/** The cover over a map whose picture is on its way. Once a picture has settled, later ones show as they come. */
export function useMapReveal(waitsForImage: boolean) {
  const [settled, setSettled] = useState(false);
  const opacity = useSharedValue(1);
  const covered = waitsForImage && !settled;

  useEffect(() => {
    if (!covered) {
      opacity.value = reduceMotion() ? 0 : withTiming(0, motion.timing(motion.slow));
      return;
    }
    opacity.value = 1;
    if (reduceMotion()) return;
    opacity.value = withRepeat(withTiming(PULSE_LOW, PULSE), -1, true);
    return () => cancelAnimation(opacity);
  }, [covered, opacity]);

  const coverStyle = useAnimatedStyle(() => ({ opacity: opacity.value }));
  const onSettled = useCallback(() => setSettled(true), []);
  return { coverStyle, onSettled };
}

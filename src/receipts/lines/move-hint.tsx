/*
 * Draws a coloured overlay that fades in and out when its number changes to a new one other than
 * 0. The effect notes that number in a ref, then gives a whole animation sequence to a shared
 * value, which the animated style reads without rendering the component again.
 */
import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { duration, radius } from '@/ui';
import { motion, reduceMotion } from '@/ui/base/motion';

const HOLD_MS = 900;

/** Makes a row glow once for each new `at`: it has just come to this place. */
export function MoveHint({ at, color }: { at: number; color: string }) {
  const opacity = useSharedValue(0);
  const shown = useRef(0);
  useEffect(() => {
    // Zero stands for no move, and a number already shown does not glow again when the effect
    // reruns.
    if (at === 0 || at === shown.current) return;
    shown.current = at;
    const { instant, fast, slow, base } = duration;
    const fade = (to: number, ms: number) => withTiming(to, motion.timing(ms));
    // Reduced motion jumps to full at once. Otherwise the fade in begins after instant + (base -
    // instant) = base milliseconds.
    opacity.value = reduceMotion()
      ? withSequence(fade(1, 0), withDelay(HOLD_MS, fade(0, instant)))
      : withSequence(
          fade(0, instant),
          // The row has to arrive first.
          withDelay(base - instant, fade(1, fast)),
          withDelay(HOLD_MS, fade(0, slow)),
        );
  }, [at, opacity]);
  const glow = useAnimatedStyle(() => ({ opacity: opacity.value }));
  return <Animated.View style={[styles.glow, { backgroundColor: color }, glow]} />;
}

const styles = StyleSheet.create({
  glow: { position: 'absolute', inset: 0, borderRadius: radius.sm, pointerEvents: 'none' },
});

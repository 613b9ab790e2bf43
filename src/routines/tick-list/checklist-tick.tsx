import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  useAnimatedProps,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { hapticToggle } from '@/platform/haptics';
import { colors, duration, radius, ringWidth, spring } from '@/ui';
import { motion, reduceMotion } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { TICK_SIZE } from './look';

type ChecklistTickProps = {
  done: boolean;
  onToggle: () => void;
  label: string;
  tint?: string;
  /** -1 where the keyboard reaches the same step by the row. */
  tabIndex?: 0 | -1;
};

/** A little more than the path's drawn length, so that a dash of it can hide the whole check. */
const CHECK_LENGTH = 17;

const AnimatedPath = Animated.createAnimatedComponent(Path);

/** The round box that fills and draws its check. The list passes the new state back. */
export function ChecklistTick({
  done,
  onToggle,
  label,
  tint = colors.tripAccent,
  tabIndex,
}: ChecklistTickProps) {
  const { disc, check } = useTickDrawing(done);
  const squash = useSharedValue(1);
  const box = useAnimatedStyle(() => ({ transform: [{ scale: squash.value }] }));

  const press = () => {
    hapticToggle();
    if (!reduceMotion()) {
      squash.value = withSequence(withTiming(0.86, motion.timing(duration.instant)), withSpring(1, spring));
    }
    onToggle();
  };

  return (
    <Press role="checkbox" selected={done} label={label} onPress={press} reach={8} tabIndex={tabIndex}>
      <Animated.View style={[styles.ring, { borderColor: done ? tint : colors.borderStrong }, box]}>
        <Animated.View style={[styles.disc, { backgroundColor: tint }, disc]} />
        <Svg width={TICK_SIZE} height={TICK_SIZE} viewBox="0 0 28 28" style={styles.check}>
          <AnimatedPath
            d="M8.5 14.5 L12.5 18.5 L19.5 10"
            stroke={colors.onInk}
            strokeWidth={2.4}
            strokeLinecap="round"
            strokeLinejoin="round"
            fill="none"
            strokeDasharray={[CHECK_LENGTH]}
            animatedProps={check}
          />
        </Svg>
      </Animated.View>
    </Press>
  );
}

/** The filled disc and the check on it. Shown done from the start, they stand there without moving. */
function useTickDrawing(done: boolean) {
  const fill = useSharedValue(done ? 1 : 0);
  const draw = useSharedValue(done ? 1 : 0);
  const shown = useRef(done);
  useEffect(() => {
    if (shown.current === done) return;
    shown.current = done;
    const target = done ? 1 : 0;
    if (reduceMotion()) {
      fill.value = target;
      draw.value = target;
      return;
    }
    fill.value = withSpring(target, spring);
    // Each tick draws its check anew.
    if (done) draw.value = 0;
    draw.value = withTiming(target, motion.timing(done ? duration.base : duration.fast));
  }, [done, fill, draw]);

  return {
    disc: useAnimatedStyle(() => ({
      opacity: Math.min(1, 1.4 * fill.value),
      transform: [{ scale: 0.4 + 0.6 * fill.value }],
    })),
    check: useAnimatedProps(() => ({ strokeDashoffset: CHECK_LENGTH * (1 - draw.value) })),
  };
}

const styles = StyleSheet.create({
  ring: {
    width: TICK_SIZE,
    height: TICK_SIZE,
    borderRadius: radius.full,
    borderWidth: ringWidth,
  },
  // Both cover the ring too.
  disc: { position: 'absolute', inset: -ringWidth, borderRadius: radius.full },
  check: { position: 'absolute', top: -ringWidth, left: -ringWidth },
});

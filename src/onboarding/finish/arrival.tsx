/*
 * Plays a timed welcome over the whole screen and then calls onDone. A coloured disc grows from
 * low on the screen while the mark and the line drop in; after a rest, the app's background fades
 * in over the disc as the words fade out. The fade and the timer behind onDone are computed from
 * the same two durations, so they have to change together. With reduced motion the disc starts
 * full and the words only fade.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, {
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { MARIGOLD, T, useStill } from '@/first-run/story-kit';
import { colors } from '@/ui';
import { duration, motion, spring } from '@/ui/base/motion';

const MARK = require('../../../assets/icon.png');
const GROW_MS = 560;
const REST_MS = 1150;

type ArrivalProps = { line: string; onDone: () => void };

/** Marigold fills the screen, welcomes the user and gives way to the app. */
export function Arrival({ line, onDone }: ArrivalProps) {
  const { width, height } = useWindowDimensions();
  const still = useStill();
  // The disc's centre lies at 88% of the height, so its radius must reach the top corners. On a
  // 300 by 400 screen the diagonal is 500 and the radius 525, while the farthest corner is about
  // 383 away.
  const size = 2.1 * Math.hypot(width, height);
  const settleMs = still ? duration.fast : duration.base + 60;
  // 560 + 1150 = 1710 ms, or 1150 ms when there is no growth to wait for.
  const settleAfter = (still ? 0 : GROW_MS) + REST_MS;

  const disc = useSharedValue(still ? 1 : 0);
  const settled = useSharedValue(0);
  useEffect(() => {
    if (!still) disc.value = withTiming(1, { duration: GROW_MS, easing: Easing.bezier(0.3, 0.7, 0.1, 1) });
    // ReduceMotion.Never keeps the delay under the system's reduced motion setting, where
    // Reanimated would otherwise skip it and cover the welcome at once.
    settled.value = withDelay(settleAfter, withTiming(1, motion.fade(settleMs)), ReduceMotion.Never);
  }, [still, disc, settled, settleAfter, settleMs]);

  // Holds the function from the first render, so a new one on a later render doesn't restart the
  // timer.
  const done = useRef(onDone);
  useEffect(() => {
    const timer = setTimeout(() => done.current(), settleAfter + settleMs);
    return () => clearTimeout(timer);
  }, [settleAfter, settleMs]);

  // The floor keeps the scale above zero at the start.
  const growth = useAnimatedStyle(() => ({ transform: [{ scale: Math.max(0.001, disc.value) }] }));
  const cover = useAnimatedStyle(() => ({ opacity: settled.value }));
  // The opposite of the cover: at 0.25 the background shows at 25% and the words at 75%.
  const leaving = useAnimatedStyle(() => ({ opacity: 1 - settled.value }));
  return (
    <View
      accessibilityViewIsModal
      aria-live="polite"
      pointerEvents="none"
      style={[StyleSheet.absoluteFill, { overflow: 'hidden', zIndex: 1 }]}
    >
      <Animated.View
        style={[
          {
            position: 'absolute',
            left: (width - size) / 2,
            top: 0.88 * height - size / 2,
            width: size,
            height: size,
            borderRadius: size / 2,
            backgroundColor: MARIGOLD,
          },
          growth,
        ]}
      />
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: colors.bg }, cover]} />
      <Animated.View style={[StyleSheet.absoluteFill, styles.centre, leaving]}>
        <DropIn delay={400}>
          <Image source={MARK} accessibilityLabel="Hovi" style={styles.mark} />
        </DropIn>
        <DropIn delay={520}>
          <T size={28} line={34} weight="700" track={-0.8} grows style={{ textAlign: 'center' }}>
            {line}
          </T>
        </DropIn>
      </Animated.View>
    </View>
  );
}

function DropIn({ delay, children }: { delay: number; children: ReactNode }) {
  const still = useStill();
  const shown = useSharedValue(0);
  // Starts 24 points above its place, or already in place when motion is reduced.
  const place = useSharedValue(still ? 0 : -24);
  useEffect(() => {
    // The delay is left out here, so the mark and the line appear together.
    if (still) {
      shown.value = withTiming(1, motion.fade(duration.instant));
      return;
    }
    shown.value = withDelay(delay, withTiming(1, motion.timing(duration.fast)));
    place.value = withDelay(delay, withSpring(0, spring));
  }, [still, delay, shown, place]);
  const look = useAnimatedStyle(() => ({
    opacity: shown.value,
    transform: [{ translateY: place.value }],
  }));
  return <Animated.View style={look}>{children}</Animated.View>;
}

const styles = StyleSheet.create({
  centre: { alignItems: 'center', justifyContent: 'center', gap: 20, paddingHorizontal: 32 },
  mark: { width: 76, height: 76, borderRadius: 38 },
});

import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { Glyph24, TICK, useStill } from '@/first-run/story-kit';
import { motion, spring } from '@/ui/base/motion';
import { palette } from '@/ui/base/palette';
import { bracketPath, SWEEP_EASE, SWEEP_MS } from '@/ui/working';

const FRAME = 220;
const INSET = 12;
const SWEEP_TRAVEL = 194;
const BRACKETS = bracketPath({ x: 2, y: 2, w: FRAME - 4, h: FRAME - 4 }, 18, 36);

type ScanFrameProps = { found: boolean; paused?: boolean };

/** Shows where to hold a code, that the scanner looks, and that it has found something. */
export function ScanFrame({ found, paused = false }: ScanFrameProps) {
  const still = useStill();
  const brackets = useSharedValue(1);
  useEffect(() => {
    if (!still) return;
    const slow = motion.fade(motion.slow);
    brackets.value = withSequence(ReduceMotion.Never, withTiming(0.55, slow), withTiming(1, slow));
  }, [still, brackets]);
  const dimmed = useAnimatedStyle(() => ({ opacity: brackets.value }));
  return (
    <View pointerEvents="none" style={styles.frame}>
      <Animated.View style={[StyleSheet.absoluteFill, dimmed]}>
        <Svg width={FRAME} height={FRAME}>
          <Path d={BRACKETS} fill="none" stroke={palette.marigold} strokeWidth={4} />
        </Svg>
      </Animated.View>
      {!found && !paused && !still && <Sweep />}
      <FoundTick found={found} />
    </View>
  );
}

function Sweep() {
  const place = useSharedValue(0);
  useEffect(() => {
    place.value = withRepeat(withTiming(1, { duration: SWEEP_MS / 2, easing: SWEEP_EASE }), -1, true);
    return () => cancelAnimation(place);
  }, [place]);
  const look = useAnimatedStyle(() => ({ transform: [{ translateY: SWEEP_TRAVEL * place.value }] }));
  return <Animated.View style={[styles.sweep, look]} />;
}

function FoundTick({ found }: { found: boolean }) {
  const still = useStill();
  const progress = useSharedValue(found && still ? 1 : 0);
  useEffect(() => {
    const end = found ? 1 : 0;
    progress.value = still ? end : withSpring(end, spring);
  }, [found, still, progress]);
  const look = useAnimatedStyle(() => ({
    opacity: Math.min(1, 2 * progress.value),
    transform: [{ scale: 0.5 + 0.5 * progress.value }],
  }));
  return (
    <Animated.View style={[styles.tick, look]}>
      <Glyph24 d={TICK} size={34} color="#FFFFFF" stroke={3} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  frame: { width: FRAME, height: FRAME, alignItems: 'center', justifyContent: 'center' },
  sweep: {
    position: 'absolute',
    top: INSET,
    left: INSET,
    right: INSET,
    height: 2,
    borderRadius: 1,
    backgroundColor: palette.marigold,
    boxShadow: '0 0 7px rgba(242,159,5,0.55)',
  },
  tick: {
    width: 64,
    height: 64,
    borderRadius: 32,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: palette.positive,
    boxShadow: '0 6px 16px rgba(0,0,0,0.3)',
  },
});

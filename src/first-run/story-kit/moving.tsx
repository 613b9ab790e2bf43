import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, {
  FadeIn,
  ReduceMotion,
  useAnimatedProps,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { clamp01 } from '@/ui/base/clamp01';
import { duration, easing, motion } from '@/ui/base/motion';
import { useStill } from './timing';
import { TICK } from './tokens';

type AppearProps = {
  on: boolean;
  /** How the part looks before; only the opacity counts. */
  from?: { opacity?: number };
  /** A fixed tilt in degrees. */
  rotate?: number;
  ms?: number;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewStyle['pointerEvents'];
  children?: ReactNode;
};

/** Fades its content in and out. */
export function Appear({
  on,
  from,
  rotate = 0,
  ms = duration.slow,
  style,
  pointerEvents,
  children,
}: AppearProps) {
  const still = useStill();
  const progress = useSharedValue(on ? 1 : 0);
  useEffect(() => {
    const end = on ? 1 : 0;
    progress.value = still ? end : withTiming(end, motion.timing(ms));
  }, [on, ms, still, progress]);
  const rest = from?.opacity ?? 0;
  const look = useAnimatedStyle(() => ({
    opacity: clamp01(rest + (1 - rest) * progress.value),
  }));
  const tilt = rotate !== 0 && { transform: [{ rotate: `${rotate}deg` }] };
  return (
    <Animated.View pointerEvents={pointerEvents} style={[style, tilt, look]}>
      {children}
    </Animated.View>
  );
}

/** Rises to 1 when switched on, after a delay, and drops to 0 at once when switched off. */
export function useSwitchedOn(on: boolean, ms: number, delay = 0) {
  const still = useStill();
  const progress = useSharedValue(on || still ? 1 : 0);
  useEffect(() => {
    if (still) return;
    if (!on) {
      progress.value = 0;
      return;
    }
    const timer = setTimeout(() => {
      progress.value = withTiming(1, motion.timing(ms));
    }, delay);
    return () => clearTimeout(timer);
  }, [on, ms, delay, still, progress]);
  return progress;
}

type GrowProps = {
  on: boolean;
  ms?: number;
  delay?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** Stretches its content from the left edge to its full width. */
export function Grow({ on, ms = 600, delay = 0, style, children }: GrowProps) {
  const progress = useSwitchedOn(on, ms, delay);
  // A scale of zero would be no valid transform.
  const stretch = useAnimatedStyle(() => ({ transform: [{ scaleX: Math.max(0.0001, progress.value) }] }));
  return <Animated.View style={[style, { transformOrigin: 'left' }, stretch]}>{children}</Animated.View>;
}

const AnimatedPath = Animated.createAnimatedComponent(Path);
/** A little more than the tick is long. */
const CHECK_LENGTH = 21;

type CheckProps = { on: boolean; size: number; color: string; stroke?: number };

/** A tick that is drawn by its stroke. */
export function Check({ on, size, color, stroke = 3 }: CheckProps) {
  const progress = useSwitchedOn(on, duration.base);
  const drawn = useAnimatedProps(() => ({ strokeDashoffset: CHECK_LENGTH * (1 - progress.value) }));
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24">
      <AnimatedPath
        d={TICK}
        fill="none"
        stroke={color}
        strokeWidth={stroke}
        strokeLinecap="round"
        strokeLinejoin="round"
        strokeDasharray={`${CHECK_LENGTH} ${CHECK_LENGTH}`}
        strokeDashoffset={on ? 0 : CHECK_LENGTH}
        animatedProps={drawn}
      />
    </Svg>
  );
}

type CrossfadeProps = {
  /** Names the current content: another name fades the old content out and the new one in. */
  text: string;
  /** Times of one's own also hold under reduced motion: a fade is no movement. */
  ms?: { in: number; out: number };
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

const QUICK = { in: duration.fast, out: duration.instant };

export function Crossfade({ text, ms, style, children }: CrossfadeProps) {
  const still = useStill() && !ms;
  const time = ms ?? QUICK;
  const [current, setCurrent] = useState({ text, children });
  const [old, setOld] = useState<typeof current | null>(null);
  if (current.text !== text) {
    setCurrent({ text, children });
    setOld(still ? null : current);
  }
  useEffect(() => {
    if (!old) return;
    const gone = setTimeout(() => setOld(null), time.out);
    return () => clearTimeout(gone);
  }, [old, time.out]);

  return (
    <View style={style}>
      {old && old.text !== text && (
        <FadingLayer key={old.text} leaving ms={time}>
          {old.children}
        </FadingLayer>
      )}
      <FadingLayer key={text} ms={still ? null : time}>
        {children}
      </FadingLayer>
    </View>
  );
}

type FadingLayerProps = { leaving?: boolean; ms: { in: number; out: number } | null; children: ReactNode };

/**
 * Fades in when it is first shown, and out by its own opacity: what the animation library makes of a content that is
 * gone would stand in the wrong place inside a scaled drawing.
 */
function FadingLayer({ leaving = false, ms, children }: FadingLayerProps) {
  const opacity = useSharedValue(1);
  const out = ms?.out ?? 0;
  useEffect(() => {
    const timing = motion.fade(out);
    opacity.value = leaving ? withTiming(0, timing) : 1;
  }, [leaving, out, opacity]);
  const look = useAnimatedStyle(() => ({ opacity: opacity.value }));
  const [entering] = useState(() =>
    ms ? FadeIn.duration(ms.in).easing(easing).reduceMotion(ReduceMotion.Never) : undefined,
  );
  return (
    <Animated.View
      aria-hidden={leaving}
      importantForAccessibility={leaving ? 'no-hide-descendants' : 'auto'}
      style={[leaving && { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' }, look]}
    >
      <Animated.View entering={entering}>{children}</Animated.View>
    </Animated.View>
  );
}

import { useContext, useEffect } from 'react';
import type { DimensionValue, StyleProp, ViewStyle } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  makeMutable,
  type SharedValue,
  useAnimatedStyle,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { InFrontContext } from '../base/in-front';
import { reduceMotion } from '../base/motion';
import { alpha, blend } from '../base/palette';
import { colors } from '../base/tokens';

type SkeletonLook = {
  /** How far the grey goes from what it stands on towards the text's colour. */
  tone?: number;
  /** A colour in place of the grey. */
  ink?: string;
  style?: StyleProp<ViewStyle>;
};

type SkeletonProps = SkeletonLook & { width: DimensionValue; height: number; radius?: number };

/** A loading placeholder. All of them breathe together. */
export function Skeleton({ width, height, radius = height / 2, tone = 0.08, ink, style }: SkeletonProps) {
  const pulse = usePulse();
  const breath = useAnimatedStyle(() => ({ opacity: 0.7 + 0.3 * pulse.value }));
  return (
    <Animated.View
      aria-hidden
      style={[
        { width, height, borderRadius: radius, backgroundColor: ink ?? alpha(colors.text, tone) },
        breath,
        style,
      ]}
    />
  );
}

export function SkeletonCircle({ size, ...look }: SkeletonLook & { size: number }) {
  return <Skeleton width={size} height={size} {...look} />;
}

export function SkeletonLine({
  width = '100%',
  height = 12,
  ...look
}: SkeletonLook & { width?: DimensionValue; height?: number }) {
  return <Skeleton width={width} height={height} {...look} />;
}

/** The grey of placeholders and sketches: so far from the card's colour towards the text's. */
export function ghostGrey(tone: number): string {
  return blend(colors.card, colors.text, tone);
}

/** One way of a breath, in milliseconds. */
const BREATH_MS = 1100;

let sharedPulse: SharedValue<number> | undefined;
let onScreen = 0;

/** The one pulse: it runs while any skeleton is on the screen in front. */
function usePulse(): SharedValue<number> {
  const pulse = thePulse();
  const inFront = useContext(InFrontContext);
  useEffect(() => {
    if (!inFront) return;
    onScreen += 1;
    if (onScreen === 1) {
      pulse.value = reduceMotion()
        ? 0.5
        : withRepeat(withTiming(1, { duration: BREATH_MS, easing: Easing.inOut(Easing.ease) }), -1, true);
    }
    return () => {
      onScreen -= 1;
      if (onScreen > 0) return;
      cancelAnimation(pulse);
      pulse.value = 0;
    };
  }, [pulse, inFront]);
  return pulse;
}

function thePulse(): SharedValue<number> {
  sharedPulse ??= makeMutable(0);
  return sharedPulse;
}

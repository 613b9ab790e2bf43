/*
 * Slides a gradient band down through a clipped frame for as long as `sweeping` holds. `progress`
 * places it, from 0 just above the frame to 1 just below; its first value of 0.5 leaves the band
 * in the middle when motion is reduced. Pausing cancels the animation, which holds the value where
 * it is.
 */
import { useEffect, useId, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { reduceMotion } from '../base/motion';
import { MovingPicture } from './moving-picture';

/** The band's share of the frame's height. */
const BAND_SHARE = 0.34;

/** One pass. */
export const SWEEP_MS = 2400;
export const SWEEP_EASE = Easing.bezier(0.45, 0, 0.55, 1);

type ScanSweepProps = {
  width: number;
  height: number;
  radius: number;
  sweeping: boolean;
  /** Holds the band where it is. */
  paused?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** A band of light that passes down over what is being read, again and again. */
export function ScanSweep({ width, height, radius, sweeping, paused = false, style }: ScanSweepProps) {
  const [still] = useState(reduceMotion);
  const progress = useSharedValue(0.5);
  const moving = sweeping && !paused && !still;
  useEffect(() => {
    if (!moving) return;
    // Each repeat starts from the value found here, so without this reset the first run would
    // cover only the lower half, again and again. It also means that the band starts from the top
    // after a pause.
    progress.value = 0;
    progress.value = withRepeat(withTiming(1, { duration: SWEEP_MS, easing: SWEEP_EASE }), -1);
    return () => cancelAnimation(progress);
  }, [moving, progress]);

  const band = height * BAND_SHARE;
  // With a height of 100 the band is 34 high: its top goes from -34 through 33, the middle, to
  // 100. Both ends are out of sight, which hides the jump back between passes.
  const placed = useAnimatedStyle(() => ({
    transform: [{ translateY: progress.value * (height + band) - band }],
  }));
  // A browser's page shares its gradients.
  const light = `sweep${useId()}`;

  if (!sweeping) return null;
  return (
    <View style={[{ width, height, borderRadius: radius, overflow: 'hidden', pointerEvents: 'none' }, style]}>
      <MovingPicture style={[{ width, height: band }, placed]}>
        <Svg width={width} height={band}>
          <Defs>
            <LinearGradient id={light} gradientUnits="userSpaceOnUse" x1={0} y1={0} x2={0} y2={band}>
              <Stop offset={0} stopColor="#ffffff" stopOpacity={0} />
              <Stop offset={0.5} stopColor="#ffffff" stopOpacity={0.34} />
              <Stop offset={1} stopColor="#ffffff" stopOpacity={0} />
            </LinearGradient>
          </Defs>
          <Rect width={width} height={band} fill={`url(#${light})`} />
        </Svg>
      </MovingPicture>
    </View>
  );
}

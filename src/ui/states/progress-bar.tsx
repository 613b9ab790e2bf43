/*
 * Draws a track with a fill whose width is animated towards the current progress. The same
 * cleaned-up value feeds the fill and what screen readers are told, so 0.256 is read as 26 of 100.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { clamp01 } from '../base/clamp01';
import { motion, ms, reduceMotion } from '../base/motion';

type ProgressBarProps = {
  /** 0 to 1. */
  progress: number;
  color: string;
  track: string;
  height?: number;
  /** What a screen reader calls it; without one it is decoration. */
  label?: string;
};

/** A rounded bar whose fill follows the progress. */
export function ProgressBar({ progress, color, track, height = 6, label }: ProgressBarProps) {
  // NaN and both infinities count as 0, so a division by zero in the caller gives an empty bar,
  // not a broken width.
  const part = Number.isFinite(progress) ? clamp01(progress) : 0;
  // Starting at 0 makes the bar grow on first showing; with reduced motion it starts at its value.
  const drawn = useSharedValue(reduceMotion() ? part : 0);
  useEffect(() => {
    drawn.value = withTiming(part, motion.timing(ms(motion.slow)));
  }, [drawn, part]);
  const fill = useAnimatedStyle(() => ({ width: `${drawn.value * 100}%` }));
  const shape = { height, borderRadius: height / 2 };
  return (
    <View
      aria-hidden={!label}
      {...(label && {
        role: 'progressbar',
        'aria-label': label,
        'aria-valuemin': 0,
        'aria-valuemax': 100,
        'aria-valuenow': Math.round(part * 100),
      })}
      style={[shape, { backgroundColor: track, overflow: 'hidden' }]}
    >
      <Animated.View style={[shape, { backgroundColor: color }, fill]} />
    </View>
  );
}

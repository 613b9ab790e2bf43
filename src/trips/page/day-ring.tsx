/*
 * Draws a ring whose coloured arc shows a share, with room for two texts in its middle. The
 * progress becomes the target of a shared value, and that value moves the arc's dash without
 * rendering the component again. The drawing is turned back by a quarter because a circle's stroke
 * starts at three o'clock; the texts lie outside it and stay upright.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedProps, useSharedValue, withTiming } from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { colors, Text } from '@/ui';
import { clamp01 } from '@/ui/base/clamp01';
import { motion, reduceMotion } from '@/ui/base/motion';

const AnimatedCircle = Animated.createAnimatedComponent(Circle);

type DayRingProps = {
  /** From 0 to 1. */
  progress: number;
  size?: number;
  stroke?: number;
  color?: string;
  track?: string;
  label?: string;
  sublabel?: string;
  /** What a screen reader calls it; without one it is decoration. */
  spoken?: string;
};

/** How far something has come, as a circle that fills clockwise from its top. */
export function DayRing({
  progress,
  size = 64,
  stroke = 6,
  color = colors.tripAccent,
  track = colors.onNavyMuted,
  label,
  sublabel,
  spoken,
}: DayRingProps) {
  // A share such as 0 / 0 is not finite and counts as empty, so NaN reaches neither the arc nor
  // the spoken value.
  const filled = Number.isFinite(progress) ? clamp01(progress) : 0;
  const [still] = useState(reduceMotion);
  // Starting from 0 lets the first showing fill up; with reduced motion the arc is in place at
  // once.
  const fill = useSharedValue(still ? filled : 0);
  useEffect(() => {
    fill.value = still ? filled : withTiming(filled, { duration: motion.slow });
  }, [filled, still, fill]);

  // Half of the stroke lies outside its radius, so this keeps the ring within its box: size 64 and
  // stroke 6 give a radius of 29 and a length of about 182.
  const radius = (size - stroke) / 2;
  const length = 2 * Math.PI * radius;
  // The one dash is as long as the circle and is shifted by the part still open: at 0.25 the
  // offset is about 137 of 182, which leaves 46 to see.
  const arc = useAnimatedProps(() => ({
    strokeDashoffset: length * (1 - fill.value),
    // The round end of an arc without any length would still show as a dot.
    strokeOpacity: fill.value > 0 ? 1 : 0,
  }));
  const circle = { cx: size / 2, cy: size / 2, r: radius, fill: 'none', strokeWidth: stroke };

  return (
    <View
      aria-hidden={!spoken}
      {...(spoken && {
        accessible: true,
        role: 'progressbar',
        'aria-label': spoken,
        'aria-valuemin': 0,
        'aria-valuemax': 100,
        'aria-valuenow': Math.round(filled * 100),
      })}
      style={{ width: size, height: size, alignItems: 'center', justifyContent: 'center' }}
    >
      <Svg
        width={size}
        height={size}
        style={[StyleSheet.absoluteFill, { transform: [{ rotate: '-90deg' }] }]}
      >
        <Circle {...circle} stroke={track} strokeOpacity={0.35} />
        <AnimatedCircle
          {...circle}
          stroke={color}
          strokeLinecap="round"
          strokeDasharray={[length, length]}
          animatedProps={arc}
        />
      </Svg>
      {label && (
        <Text variant="title2" tabular color={colors.onNavy}>
          {label}
        </Text>
      )}
      {sublabel && (
        <Text variant="micro" color={colors.onNavyMuted}>
          {sublabel}
        </Text>
      )}
    </View>
  );
}

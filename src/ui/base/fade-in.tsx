import { Children, type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, {
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { motion, reduceMotion } from './motion';

type EntranceProps = {
  /** How far below its place it begins. */
  distance?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** Lets its children fade in while they rise into place, once, when they are first shown. */
export function FadeIn({ delay = 0, ...props }: EntranceProps & { delay?: number }) {
  return <ListEntrance {...props} delay={reduceMotion() ? null : delay} />;
}

/** The same for an item of a list, whose delay comes from `useEntranceWindow`; null draws it in place at once. */
export function ListEntrance({ delay, ...props }: EntranceProps & { delay: number | null }) {
  // The first delay decides for good: another container would draw the item anew with all that it holds.
  const [entrance] = useState(delay);
  if (entrance !== null) return <Entrance {...props} delay={entrance} />;
  return <View style={props.style}>{props.children}</View>;
}

function Entrance({ delay, distance = 8, style, children }: EntranceProps & { delay: number }) {
  const progress = useSharedValue(0);
  useEffect(() => {
    progress.value = withDelay(delay, withTiming(1, motion.timing()));
  }, [progress, delay]);
  const entering = useAnimatedStyle(() => ({
    opacity: progress.value,
    transform: [{ translateY: interpolate(progress.value, [0, 1], [distance, 0]) }],
  }));
  return <Animated.View style={[style, entering]}>{children}</Animated.View>;
}

/** Later items enter together with the eighth. */
const MAX_STEPS = 7;

/** Lets its children enter one after another. */
export function Stagger({
  children,
  step = 30,
  initialDelay = 0,
}: {
  children?: ReactNode;
  step?: number;
  initialDelay?: number;
}) {
  return Children.map(children, (child, position) =>
    child === null || child === undefined || typeof child === 'boolean' ? (
      child
    ) : (
      <FadeIn delay={initialDelay + Math.min(position, MAX_STEPS) * step}>{child}</FadeIn>
    ),
  );
}

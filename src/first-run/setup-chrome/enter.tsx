import { type ReactNode, useEffect } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { motion } from '@/ui/base/motion';
import { useStill } from '../story-kit';

type EnterProps = {
  /** Milliseconds from the moment when it is on. */
  delay?: number;
  /** How far it rises. */
  rise?: number;
  on?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** Fades its content in while it rises into place, once. */
export function Enter({ delay = 0, rise = 6, on = true, style, children }: EnterProps) {
  const still = useStill();
  const progress = useSharedValue(still ? 1 : 0);
  useEffect(() => {
    if (still || !on) return;
    const timer = setTimeout(() => {
      progress.value = withTiming(1, motion.timing());
    }, delay);
    return () => clearTimeout(timer);
  }, [still, on, delay, progress]);
  const look = useAnimatedStyle(() => ({
    opacity: progress.value,
    transform: [{ translateY: (1 - progress.value) * rise }],
  }));
  return <Animated.View style={[style, look]}>{children}</Animated.View>;
}

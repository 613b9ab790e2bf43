import { type ReactNode, useState } from 'react';
import Animated, { FadeIn, FadeOutRight, LinearTransition } from 'react-native-reanimated';
import { duration } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';

/** A row that fades in, leaves to the right, and glides to its new place when others come and go. */
export function MovingRow({ children }: { children: ReactNode }) {
  const [still] = useState(reduceMotion);
  if (still) return children;
  return (
    <Animated.View entering={enter} exiting={leave} layout={glide}>
      {children}
    </Animated.View>
  );
}

const enter = FadeIn.duration(duration.base);
const leave = FadeOutRight.duration(duration.base);
const glide = LinearTransition.duration(duration.base);

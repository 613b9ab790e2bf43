import { createContext, type ReactNode, useContext } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

type PageOffset = {
  /** 0 while the page is centred, 1 for the page to the right of the current one. */
  offset: Readonly<SharedValue<number>>;
  width: number;
};

export const PageOffsetContext = createContext<PageOffset | null>(null);

/** How far the page around the caller is from the centre. */
export function usePageOffset(): PageOffset {
  const place = useContext(PageOffsetContext);
  if (!place) throw new Error('usePageOffset outside OnboardingPager');
  return place;
}

type DriftProps = { order: number; style?: StyleProp<ViewStyle>; children: ReactNode };

/** Lets a part of a page trail the page: the higher its order, the further. */
export function Drift({ order, style, children }: DriftProps) {
  const { offset, width } = usePageOffset();
  const trail = useAnimatedStyle(() => ({
    transform: [{ translateX: offset.value * width * 0.07 * order }],
    opacity: Math.max(0, 1 - Math.abs(offset.value) / 0.6),
  }));
  return <Animated.View style={[style, trail]}>{children}</Animated.View>;
}

import { type ReactNode, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import Animated, {
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { RAIL_HEIGHT, TOP_ZONE_HEIGHT } from '@/shell/tabs/section-page';
import { PAGE_PAD, space } from '@/ui';

const FADE_DISTANCE = 100;
const LIFT = 40;
const LIFT_DISTANCE = 800 / 7;
/** It begins to go when its end comes this near to the top, as a part of the window's height. */
const FADE_FROM = 0.2;

/** What stands first on the page; it fades and lifts away as the page scrolls past it. */
export function Masthead({ scrollY, children }: { scrollY: SharedValue<number>; children: ReactNode }) {
  const { top } = useSafeAreaInsets();
  const window = useWindowDimensions();
  const [bottom, setBottom] = useState(0);
  const fadeStart =
    bottom > 0 ? Math.max(0, top + RAIL_HEIGHT + bottom - FADE_FROM * window.height) : window.height;
  const leave = useAnimatedStyle(() => ({
    opacity: interpolate(scrollY.value, [fadeStart, fadeStart + FADE_DISTANCE], [1, 0], Extrapolation.CLAMP),
    transform: [
      {
        translateY: interpolate(
          scrollY.value,
          [fadeStart, fadeStart + LIFT_DISTANCE],
          [0, -LIFT],
          Extrapolation.CLAMP,
        ),
      },
    ],
  }));
  return (
    <Animated.View
      onLayout={({ nativeEvent: { layout } }) => {
        const measured = TOP_ZONE_HEIGHT + PAGE_PAD + layout.y + layout.height;
        setBottom((known) => (Math.abs(measured - known) > 1 ? measured : known));
      }}
      style={[{ gap: space[5] }, leave]}
    >
      {children}
    </Animated.View>
  );
}

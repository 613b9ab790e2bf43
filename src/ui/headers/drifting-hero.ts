import { useAnimatedScrollHandler, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { clamp01 } from '../base/clamp01';

/** How far the hero sinks at most … */
const DRIFT = 128;
/** … and over which scroll distance. */
const DRIFT_RANGE = 400;
/** The scroll distance over which it fades. */
const FADE_DISTANCE = 170;

function heroDrift(offset: number): { y: number; opacity: number } {
  'worklet';
  return { y: DRIFT * clamp01(offset / DRIFT_RANGE), opacity: 1 - clamp01(offset / FADE_DISTANCE) };
}

/** A tab's hero block, which sinks and fades behind the list as that scrolls up. */
export function useDriftingHero() {
  const scrollY = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollY.value = event.contentOffset.y;
  });
  const heroStyle = useAnimatedStyle(() => {
    const { y, opacity } = heroDrift(scrollY.value);
    return { opacity, transform: [{ translateY: y }] };
  });
  return { onScroll, heroStyle, scrollY };
}

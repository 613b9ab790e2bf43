import { useEffect, useRef } from 'react';
import type { ViewProps } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { motion, ms } from '@/ui/base/motion';
import { pushedTo } from './rail-rules';

/** How far the row is pushed aside: by a finger or mouse, a wheel, or the focus. It returns with the next page. */
export function useRailPush(offsets: number[] | null, index: number) {
  const aside = useSharedValue(0);
  const style = useAnimatedStyle(() => ({ transform: [{ translateX: aside.value }] }));
  /** A finger or mouse is down: the label below it must stay there. */
  const touched = useRef(false);
  /** The row stands aside for the label that has the focus. */
  const shows = useRef(false);
  /** The press has become a drag, and chooses no tab. */
  const pushing = useRef(false);
  const start = useRef(0);

  const slideTo = (distance: number) => {
    aside.value = withTiming(distance, motion.timing(ms(motion.fast)));
  };
  const pushTo = (distance: number) => {
    if (offsets) aside.value = pushedTo(distance, offsets, index);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: another page has come
  useEffect(() => {
    aside.value = withTiming(0, motion.timing(ms(motion.base)));
  }, [index, aside]);

  const drag = Gesture.Pan()
    .runOnJS(true)
    .activeOffsetX([-8, 8])
    .onBegin(() => {
      touched.current = true;
    })
    .onStart(() => {
      pushing.current = true;
      start.current = aside.value;
    })
    .onUpdate(({ translationX }) => pushTo(start.current + translationX))
    .onFinalize(() => {
      touched.current = false;
      // A browser's click comes right after.
      setTimeout(() => {
        pushing.current = false;
      }, 0);
    });
  const onWheel = ({ deltaX, deltaY }: WheelEvent) => pushTo(aside.value - (deltaX || deltaY));
  /** Browsers scroll even what is hidden to show a label, and would leave the row crooked. */
  const onScroll = ({ currentTarget: rail }: { currentTarget: { scrollLeft: number } }) => {
    const distance = rail.scrollLeft;
    if (distance === 0) return;
    rail.scrollLeft = 0;
    if (!shows.current) pushTo(aside.value - distance);
  };

  return {
    style,
    drag,
    pushing,
    /** Only a browser tells of these. */
    inBrowser: { onWheel, onScroll } as ViewProps,
    show(at: number) {
      if (!offsets || touched.current) return;
      shows.current = true;
      slideTo(offsets[at]! - offsets[index]!);
    },
    release() {
      shows.current = false;
      slideTo(0);
    },
  };
}

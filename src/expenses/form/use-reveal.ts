import { type RefObject, useEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView, View } from 'react-native';
import { space } from '@/ui';
import { duration, reduceMotion } from '@/ui/base/motion';

/** Scrolls a row into view once it has unfolded, but never its top out of view. */
export function useReveal() {
  const scroller = useRef<ScrollView>(null);
  const body = useRef<View>(null);
  const offset = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  function reveal(row: RefObject<View | null>): void {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      row.current?.measureInWindow((_x, rowTop, _width, rowHeight) => {
        body.current?.measureInWindow((_bodyX, bodyTop, _bodyWidth, bodyHeight) => {
          const below = rowTop + rowHeight - (bodyTop + bodyHeight);
          const distance = Math.min(below, rowTop - bodyTop);
          if (distance <= 0) return;
          scroller.current?.scrollTo({
            y: offset.current + distance + space[4],
            animated: !reduceMotion(),
          });
        });
      });
    }, duration.base + duration.instant);
  }

  return {
    body,
    scroll: {
      ref: scroller,
      scrollEventThrottle: 16,
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
        offset.current = nativeEvent.contentOffset.y;
      },
    },
    reveal,
  };
}

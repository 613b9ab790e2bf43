import { createContext, type RefObject, useCallback, useEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView, View } from 'react-native';
import { duration, reduceMotion } from '../base/motion';
import { space } from '../base/tokens';

type Reveal = (row: RefObject<View | null>) => void;

/** For rows that unfold inside a sheet; null where nothing scrolls. */
export const RevealContext = createContext<Reveal | null>(null);

/** Scrolls a row into view once it has unfolded, but never its top out of view. */
export function useReveal() {
  const scroller = useRef<ScrollView>(null);
  /** The frame in which the content scrolls, where that is not the scroller itself. */
  const body = useRef<View>(null);
  const offset = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const reveal = useCallback<Reveal>((row) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      row.current?.measureInWindow((_x, rowTop, _width, rowHeight) => {
        const frame = body.current ?? (scroller.current as View | null);
        frame?.measureInWindow((_bodyX, bodyTop, _bodyWidth, bodyHeight) => {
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
  }, []);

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

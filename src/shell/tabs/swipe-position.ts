import { useEffect, useRef } from 'react';
import type { Animated as SwipeAnimated } from 'react-native';
import { type SharedValue, useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

/** The navigator's swipe position in pages. */
export type SwipePosition = SwipeAnimated.AnimatedInterpolation<number>;

/** In pages: so close to its place a swiped page can be pressed; the rest of the way takes its spring a while. */
const ARRIVED = 0.05;

/** Copies the navigator's swipe position to the band's, on which colours and opacities hang. */
export function useFollowSwipe(
  position: SwipePosition,
  bandPosition: SharedValue<number>,
  index: number,
  routeKeys: string,
): void {
  const current = useRef(index);
  useEffect(() => {
    current.current = index;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a house gained or lost moves the pages
  useEffect(() => {
    bandPosition.value = current.current;
  }, [bandPosition, routeKeys]);

  useEffect(() => {
    bandPosition.value = current.current;
    const follow = (node: object, onValue: (value: number) => void) => {
      const source = node as SwipeAnimated.Value;
      const id = source.addListener(({ value }) => onValue(value));
      return () => source.removeListener(id);
    };
    const stops = [
      follow(position, (value) => {
        bandPosition.value = value;
      }),
    ];
    // The phone's pager gives the sum of page and offset, and only those two tell of their changes: first the page, which
    // with the offset of before would be another place.
    const { _a: page, _b: offset } = position as unknown as { _a?: object; _b?: object };
    if (page && offset && 'addListener' in page && 'addListener' in offset) {
      let latest = current.current;
      stops.push(
        follow(page, (value) => {
          latest = value;
        }),
        follow(offset, (value) => {
          bandPosition.value = latest + value;
        }),
      );
    }
    return () => {
      for (const stop of stops) stop();
    };
  }, [position, bandPosition]);
}

/** A browser's pager tells of a new page only once its spring has come to rest, long after the eye sees it stand. */
export function useArrival(position: SharedValue<number>, onPage: (index: number) => void): void {
  useAnimatedReaction(
    () => {
      const page = Math.round(position.value);
      return Math.abs(position.value - page) < ARRIVED ? page : null;
    },
    (page, before) => {
      if (page !== null && page !== before) scheduleOnRN(onPage, page);
    },
  );
}

import { useCallback, useEffect, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import type Animated from 'react-native-reanimated';
import {
  type AnimatedRef,
  Easing,
  ReduceMotion,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useDerivedValue,
  useScrollOffset,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { reduceMotion } from '../base/motion';
import { foldFrame, nextFolded } from './fold-frame';

const FOLD_SPRING = { duration: 300, dampingRatio: 1 } as const;

/** Under reduced motion the header crosses over in this time instead. */
const FOLD_REDUCED_MS = 150;

/** The fold of one page's header. Everything but `viewportHeight` lives on the UI thread. */
export type HeaderCollapse = {
  /** How far the page has scrolled; never below 0. */
  offset: Readonly<SharedValue<number>>;
  folded: Readonly<SharedValue<boolean>>;
  /** 0 open, 1 folded. */
  progress: Readonly<SharedValue<number>>;
  /** 0 until the band has been measured. */
  bandHeight: Readonly<SharedValue<number>>;
  /** The band's height while it is open. */
  expanded: Readonly<SharedValue<number>>;
  /** How far the band's edge rises. */
  distance: Readonly<SharedValue<number>>;
  reduced: Readonly<SharedValue<boolean>>;
  /** For the scroll view. */
  onViewportLayout: (event: LayoutChangeEvent) => void;
  viewportHeight: number;
  /** Tells the band's height while it is open, and the bar's bottom. */
  setBand: (expanded: number, collapsed: number) => void;
};

type ScrollRef = AnimatedRef<Animated.ScrollView>;

/** Follows a page's scroll view and folds its header. */
export function useHeaderCollapse(scroll: ScrollRef): HeaderCollapse {
  const [reduces] = useState(reduceMotion);
  const reduced = useSharedValue(reduces);
  const offset = usePageOffset(scroll);

  const expanded = useSharedValue(0);
  const collapsed = useSharedValue(0);
  const distance = useDerivedValue(() => Math.max(0, expanded.value - collapsed.value));

  const folded = useSharedValue(false);
  const progress = useSharedValue(0);
  useAnimatedReaction(
    () => ({ offset: offset.value, distance: distance.value }),
    (page) => {
      const next = nextFolded(folded.value, page.offset, page.distance);
      if (next === folded.value) return;
      folded.value = next;
      progress.value = reduced.value
        ? // The cross-fade is what is left of the motion; by itself it would be left out too.
          withTiming(next ? 1 : 0, {
            duration: FOLD_REDUCED_MS,
            easing: Easing.linear,
            reduceMotion: ReduceMotion.Never,
          })
        : withSpring(next ? 1 : 0, FOLD_SPRING);
    },
  );

  const bandHeight = useDerivedValue(
    () => expanded.value && expanded.value - distance.value * foldFrame(progress.value, reduced.value).band,
  );

  const setBand = useCallback(
    (open: number, bar: number) => {
      expanded.value = open;
      collapsed.value = bar;
    },
    [expanded, collapsed],
  );
  const [viewportHeight, setViewportHeight] = useState(0);
  const onViewportLayout = useCallback(
    ({ nativeEvent }: LayoutChangeEvent) => setViewportHeight(nativeEvent.layout.height),
    [],
  );

  return {
    offset,
    folded,
    progress,
    bandHeight,
    expanded,
    distance,
    reduced,
    onViewportLayout,
    viewportHeight,
    setBand,
  };
}

/** For what hangs below the header: it rises with the band's edge. */
export const useRiseWithBand = ({ bandHeight, expanded }: HeaderCollapse) =>
  useAnimatedStyle(() => ({
    transform: [{ translateY: bandHeight.value > 0 ? bandHeight.value - expanded.value : 0 }],
  }));

function usePageOffset(scroll: ScrollRef): Readonly<SharedValue<number>> {
  const scrolled = useSharedValue(0);
  // A page that still loads has no scroll view to follow.
  const [present, setPresent] = useState(false);
  useScrollOffset(present ? scroll : null, scrolled);
  useEffect(() => {
    // Another scroll view in the place of the last one starts at its top, and says nothing until it moves.
    let attached: unknown = null;
    return scroll.observe((view) => {
      if (view !== attached) scrolled.value = 0;
      attached = view;
      setPresent(view !== null);
    });
  }, [scroll, scrolled]);
  return useDerivedValue(() => Math.max(0, scrolled.value));
}

import { type ReactNode, type Ref, useEffect, useImperativeHandle, useMemo } from 'react';
import { StyleSheet } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  type SharedValue,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withDelay,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { duration, motion, reduceMotion } from '@/ui/base/motion';
import { StepView } from '@/ui/base/step-view';
import { PageContents } from './page-contents';
import { PageOffsetContext } from './page-offset';
import { draggedTo, releasedTo } from './pager-rules';

const pageSpring = { damping: 26, stiffness: 220, mass: 1 };
/** Made here, since the end of a fade runs where `motion` can't be called. */
const FADE_BACK = motion.timing(duration.base);

export type PagerHandle = {
  /** Slides to the next page; crossfades to one further away. */
  go: (page: number) => void;
};

type OnboardingPagerProps = {
  count: number;
  /** The current page. The pager only asks for another one. */
  index: number;
  onIndexChange: (page: number) => void;
  /** The furthest page that a swipe reaches. */
  maxIndex: number;
  width: number;
  /** In pages, fractional while they move. The caller keeps it, the pager writes it. */
  position: SharedValue<number>;
  renderPage: (page: number, active: boolean) => ReactNode;
  swipeable?: boolean;
  ref?: Ref<PagerHandle>;
};

/** Pages side by side, one at a time. */
export function OnboardingPager({
  count,
  index,
  onIndexChange,
  maxIndex,
  width,
  position,
  renderPage,
  swipeable = true,
  ref,
}: OnboardingPagerProps) {
  const start = useSharedValue(0);
  /** Where the pager is heading by itself; an index that differs is the caller's wish. */
  const target = useSharedValue(index);
  const fade = useSharedValue(1);

  useEffect(() => {
    if (target.value === index) return;
    target.value = index;
    position.value = withTiming(index, motion.timing(duration.slow + 60));
  }, [index, target, position]);

  useImperativeHandle(ref, () => ({
    go(page) {
      const next = Math.max(0, Math.min(page, count - 1));
      if (next === index) return;
      const still = reduceMotion();
      if (!still && Math.abs(next - index) === 1) return onIndexChange(next);
      target.value = next;
      fade.value = withTiming(0, motion.timing(still ? duration.instant : duration.fast), (finished) => {
        if (!finished) return;
        position.value = next;
        scheduleOnRN(onIndexChange, next);
        fade.value = withDelay(60, withTiming(1, FADE_BACK));
      });
    },
  }));

  const swipe = Gesture.Pan()
    .enabled(swipeable)
    .activeOffsetX([-12, 12])
    .failOffsetY([-16, 16])
    .onBegin(() => {
      cancelAnimation(position);
      start.value = position.value;
    })
    .onUpdate(({ translationX }) => {
      position.value = draggedTo(start.value - translationX / width, start.value, maxIndex);
    })
    .onFinalize(({ velocityX }, swiped) => {
      // A mere tap may have stopped the pages on their way, and they go on.
      const page = swiped
        ? releasedTo({ start: start.value, position: position.value, velocity: velocityX, maxIndex, count })
        : target.value;
      target.value = page;
      position.value = withSpring(page, { ...pageSpring, velocity: swiped ? -velocityX / width : 0 });
      if (page !== index) scheduleOnRN(onIndexChange, page);
    });

  const faded = useAnimatedStyle(() => ({ opacity: fade.value }));
  const pages = Array.from({ length: count }, (_, page) => page).filter(
    (page) => Math.abs(page - index) <= 1,
  );
  return (
    <GestureDetector gesture={swipe} touchAction="pan-y">
      <Animated.View style={[styles.pager, faded]}>
        {pages.map((page) => (
          <Page key={page} page={page} active={page === index} width={width} position={position}>
            {renderPage(page, page === index)}
          </Page>
        ))}
      </Animated.View>
    </GestureDetector>
  );
}

type PageProps = {
  page: number;
  active: boolean;
  width: number;
  position: SharedValue<number>;
  children: ReactNode;
};

function Page({ page, active, width, position, children }: PageProps) {
  const offset = useDerivedValue(() => page - position.value);
  const place = useMemo(() => ({ offset, width }), [offset, width]);
  const slot = useAnimatedStyle(() => ({
    transform: [{ translateX: offset.value * width }],
    opacity: 1 - 0.5 * Math.min(1, Math.abs(offset.value)),
  }));
  return (
    <Animated.View pointerEvents="box-none" style={[StyleSheet.absoluteFill, slot]}>
      <PageContents active={active}>
        <PageOffsetContext value={place}>
          <StepView step={active ? 'current' : 'beside'} style={{ flex: 1, width }}>
            {children}
          </StepView>
        </PageOffsetContext>
      </PageContents>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ pager: { flex: 1, overflow: 'hidden' } });

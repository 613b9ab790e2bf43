import { StatusBar } from 'expo-status-bar';
import { type ReactNode, useRef, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { OnboardingPager, type PagerHandle } from '@/first-run/pager';
import { useStill, WHITE } from '@/first-run/story-kit';
import { useAppActive } from '@/platform/app-front';
import { useLayer, useScreenLayer } from '@/platform/layers';
import { motion } from '@/ui/base/motion';

const PAGES = 4;
/** How far down the introduction is pulled to close it, or how fast, in points a second. */
const PULL_CLOSE = 140;
const PULL_FLICK = 900;

export type SceneProps = {
  scene: {
    /** The scene's key: it plays from its start whenever its page comes or goes. */
    run: 'on' | 'off';
    paused: boolean;
  };
};

type IntroPagerProps = {
  onClose: () => void;
  renderPage: (page: number, moves: SceneProps & { next: () => void; back: () => void }) => ReactNode;
};

/** The pages of an introduction. Swipes and buttons turn them; pulled down, it closes. */
export function IntroPager({ onClose, renderPage }: IntroPagerProps) {
  const { width, height } = useWindowDimensions();
  const [index, setIndex] = useState(0);
  const position = useSharedValue(0);
  const pager = useRef<PagerHandle>(null);
  const appActive = useAppActive();

  const back = () => pager.current?.go(index - 1);
  useScreenLayer(true, onClose);
  useLayer(index > 0, back);
  const { pull, pulled } = usePullDown(height, onClose);

  return (
    <GestureDetector gesture={pull} touchAction="none">
      <Animated.View style={[{ flex: 1, backgroundColor: WHITE }, pulled]}>
        {/* The first page's picture reaches under the status bar. */}
        <StatusBar style={index === 0 ? 'light' : 'dark'} />
        <OnboardingPager
          ref={pager}
          count={PAGES}
          index={index}
          onIndexChange={setIndex}
          maxIndex={PAGES - 1}
          width={width}
          position={position}
          renderPage={(page, active) =>
            renderPage(page, {
              scene: { run: active ? 'on' : 'off', paused: !active || !appActive },
              next: () => pager.current?.go(page + 1),
              back,
            })
          }
        />
      </Animated.View>
    </GestureDetector>
  );
}

/** Lets the whole introduction follow a finger that drags it down, and slide out when that went far enough. */
function usePullDown(height: number, onClose: () => void) {
  const still = useStill();
  const drop = useSharedValue(0);
  const pulled = useAnimatedStyle(() => ({ transform: [{ translateY: drop.value }] }));
  /** Made here, since the gesture runs where `motion` can't be called. */
  const slideOut = motion.timing();
  const spring = motion.spring;

  const pull = Gesture.Pan()
    .activeOffsetY(18)
    .failOffsetX([-14, 14])
    .onUpdate(({ translationY }) => {
      if (!still) drop.value = Math.max(0, translationY);
    })
    .onEnd(({ translationY, velocityY }, finished) => {
      const closes = finished && (translationY > PULL_CLOSE || velocityY > PULL_FLICK);
      if (!closes) drop.value = withSpring(0, spring);
      else if (still) scheduleOnRN(onClose);
      // Another drag may catch it on its way.
      else
        drop.value = withTiming(height, slideOut, (arrived) => {
          if (arrived) scheduleOnRN(onClose);
        });
    });
  return { pull, pulled };
}

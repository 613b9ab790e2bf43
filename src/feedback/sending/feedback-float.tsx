/*
 * Floats a draggable feedback button above the app and opens the feedback form on a press. Its
 * resting place is computed from the screen, the insets, its own measured size, the stored spot
 * and the service's preferred position, and an effect moves it there whenever the result changes.
 * During a drag the gesture writes the shared values directly; on release the drop is snapped to a
 * spot, moved to and stored. The button stays transparent until its width, the stored spot and the
 * look are settled, so it doesn't appear in one place and jump to another.
 */
import { router, usePathname } from 'expo-router';
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { type Appearance, DEFAULT_APPEARANCE } from '@/core/feedback-service/appearance';
import { getRilvaConfig } from '@/core/feedback-service/client';
import {
  FLOAT_SPOT_KEY,
  type FloatSpot,
  feedbackFloat,
  parseFloatSpot,
  SEND_FEEDBACK_PATH,
  snapFloat,
} from '@/core/feedback-service/launcher-place';
import { hapticToggle } from '@/platform/haptics';
import { useKeyboardOpen } from '@/platform/keyboard-open';
import { recall, remember } from '@/platform/plain-store';
import { PAGE_PAD, rippleOnInk, spring } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { useAnyMenuOpen } from '@/ui/controls/plus-menu';
import { Press } from '@/ui/controls/press';
import { useToastFloor } from '@/ui/toasts';
import { restingBounds, restingPlace } from './resting-place';
import { NText, RilvaMark, rilvaType, useRilvaFonts } from './rilva-kit';
import { useMaySendFeedback } from './use-may-send-feedback';

/** How long the launcher waits for the look that the service wants. */
const CONFIG_WAIT_MS = 1500;
/**
 * The box fixes only its height, since its width follows the label and has to be measured. The
 * logo is a square of 52.
 */
const HEIGHTS = { box: 44, logo: 52 } as const;
const HELD_SCALE = 0.04;
const PRESS_AFTER_DRAG_MS = 100;
/**
 * The clamp stops the spring at its target, so the launcher doesn't swing past its resting place.
 */
const settling = { ...spring, overshootClamping: true };

/** The way to the feedback form that floats above every screen. The user may drag it to either side. */
export function FeedbackFloat() {
  const path = usePathname();
  const keyboardOpen = useKeyboardOpen();
  const allowed = useMaySendFeedback();
  const { appearance, configKnown } = useAppearance();
  const { spot, spotRead, keepSpot } = useSpot();
  const { width: screenW, height: screenH } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  // Zero until the first layout has been measured; the code below reads zero as not ready.
  const [width, setWidth] = useState(0);
  const height = HEIGHTS[appearance.style];

  const { show, lift } = feedbackFloat({ path, keyboardOpen });
  const menuOpen = useAnyMenuOpen();
  // One set of measurements serves both the resting place and the bounds for a drop, so the two
  // can't disagree.
  const room = {
    screen: { width: screenW, height: screenH },
    insets,
    launcher: { width, height },
    lift,
    floor: useToastFloor(),
  };
  const place = restingPlace(room, spot, appearance.position);

  // Position is kept as the distance from the left and from the bottom edge, matching the style's
  // left 0 and bottom 0.
  const x = useSharedValue(0);
  const fromBottom = useSharedValue(0);
  const lifted = useSharedValue(0);
  const dragged = useSharedValue(false);
  const start = useSharedValue({ x: 0, fromBottom: 0 });

  // False until the first placement, which jumps. Later moves spring, unless the user prefers less
  // motion.
  const placed = useRef(false);
  const moveTo = (to: { x: number; fromBottom: number }) => {
    const animated = placed.current && !reduceMotion();
    x.value = animated ? withSpring(to.x, settling) : to.x;
    fromBottom.value = animated ? withSpring(to.fromBottom, settling) : to.fromBottom;
    placed.current = true;
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: it moves when its place does
  useEffect(() => {
    // Without a width or the stored spot, the place is only provisional. Moving early would use up
    // the unanimated first jump on it.
    if (width && spotRead) moveTo(place);
  }, [place.x, place.fromBottom, width, spotRead]);

  // The snap wants a y from the top. On a screen 800 high, a box 44 high dropped 100 from the
  // bottom has y = 800 - 100 - 44 = 656.
  const release = (droppedX: number, droppedFromBottom: number) => {
    const dropped = snapFloat({
      x: droppedX,
      y: screenH - droppedFromBottom - height,
      pillW: width,
      pillH: height,
      screenW,
      screenH,
      ...restingBounds(room),
    });
    // Also when it was dropped beside the spot that it had, which changes no place.
    moveTo(restingPlace(room, dropped, appearance.position));
    // The kept spot leads to the same place on the next render, so the effect and the move above
    // aim at one target.
    keepSpot(dropped);
  };
  // The gesture is memoised and would hold on to an old release. Through this ref it reaches the
  // one from the latest render, with current insets, lift and position.
  const releaseNow = useRef(release);
  useEffect(() => {
    releaseNow.current = release;
  });

  // Rebuilt only when the sizes used for clamping change, so an ordinary render doesn't replace
  // the gesture under the user's finger.
  const drag = useMemo(() => {
    const onRelease = (droppedX: number, droppedFromBottom: number) =>
      releaseNow.current(droppedX, droppedFromBottom);
    // Browsers report a press at the end of a drag, after the gesture's own end.
    const forgetDrag = () =>
      void setTimeout(() => {
        dragged.value = false;
      }, PRESS_AFTER_DRAG_MS);
    return Gesture.Pan()
      .minDistance(8)
      .onStart(() => {
        // A spring still running would fight the finger over the same values, so it stops before
        // the start point is read.
        cancelAnimation(x);
        cancelAnimation(fromBottom);
        start.value = { x: x.value, fromBottom: fromBottom.value };
        lifted.value = withSpring(1, spring);
        // Tells the press handler that this touch is a drag. It stays set until shortly after the
        // finger lifts.
        dragged.value = true;
        scheduleOnRN(hapticToggle);
      })
      .onUpdate(({ translationX, translationY }) => {
        x.value = Math.min(Math.max(start.value.x + translationX, 0), screenW - width);
        // A finger moving up gives a negative translationY, hence the minus: from 100, a move of
        // -30 leads to 130. The clamp keeps the whole launcher on the screen.
        fromBottom.value = Math.min(Math.max(start.value.fromBottom - translationY, 0), screenH - height);
      })
      .onEnd((_, completed) => {
        // Only a completed drag chooses a new spot; a cancelled one stores nothing.
        if (completed) scheduleOnRN(onRelease, x.value, fromBottom.value);
      })
      .onFinalize(() => {
        lifted.value = withSpring(0, spring);
        // Finalize also runs for touches that never became a drag. For those there is nothing to
        // forget, and their press must go through.
        if (dragged.value) scheduleOnRN(forgetDrag);
      });
  }, [x, fromBottom, lifted, dragged, start, screenW, screenH, width, height]);

  // translateY grows downwards, so the distance from the bottom is negated. A fully held launcher
  // aims for a scale of 1.04.
  const position = useAnimatedStyle(() => ({
    transform: [
      { translateX: x.value },
      { translateY: -fromBottom.value },
      { scale: 1 + HELD_SCALE * lifted.value },
    ],
  }));

  // This return has to stay below the hooks, whose order may not change between renders. The
  // values they hold also outlast the time in hiding.
  if (!show || menuOpen || !allowed || appearance.position === 'hidden') return null;
  // An unready launcher is still rendered, only transparent, because without a layout its width
  // would never be known.
  const ready = width > 0 && spotRead && configKnown;
  return (
    <GestureDetector gesture={drag}>
      <Animated.View
        onLayout={({ nativeEvent }) => setWidth(Math.round(nativeEvent.layout.width))}
        style={[styles.launcher, { borderRadius: appearance.radius, opacity: ready ? 1 : 0 }, position]}
      >
        <Launcher
          appearance={appearance}
          maxLabel={screenW - 2 * PAGE_PAD - 60}
          onPress={() => {
            // A press reported within 100 ms after a drag is the drag's own end and opens nothing.
            if (!dragged.value) router.push(SEND_FEEDBACK_PATH);
          }}
        />
      </Animated.View>
    </GestureDetector>
  );
}

type LauncherProps = { appearance: Appearance; maxLabel: number; onPress: () => void };

function Launcher({ appearance, maxLabel, onPress }: LauncherProps) {
  const type = rilvaType(useRilvaFonts());
  const { style, label, radius } = appearance;
  // The logo shows no text, so a fixed label speaks for it. The box is read out with the label
  // that it shows.
  const isLogo = style === 'logo';
  return (
    <Press
      label={isLogo ? 'Send feedback' : label}
      accessibilityHint="Drag to move"
      ripple={{ color: rippleOnInk, foreground: true }}
      onPress={onPress}
      style={[styles.face, isLogo ? styles.logo : styles.box, { borderRadius: radius }]}
    >
      <RilvaMark width={isLogo ? 30 : 26} />
      {!isLogo && (
        <NText
          numberOfLines={1}
          style={[type.medium, { maxWidth: maxLabel, letterSpacing: -0.14, color: '#fff' }]}
        >
          {label}
        </NText>
      )}
    </Press>
  );
}

/** The look that the service wants; its default after a while without an answer. */
function useAppearance() {
  const [appearance, setAppearance] = useState(DEFAULT_APPEARANCE);
  const [configKnown, setConfigKnown] = useState(false);
  useEffect(() => {
    let mounted = true;
    // The timer only ends the waiting. An answer that comes later still replaces the default look,
    // and the launcher then changes in view.
    const waited = setTimeout(() => setConfigKnown(true), CONFIG_WAIT_MS);
    getRilvaConfig().then((config) => {
      if (!mounted) return;
      setAppearance(config.appearance);
      setConfigKnown(true);
    });
    return () => {
      mounted = false;
      clearTimeout(waited);
    };
  }, []);
  return { appearance, configKnown };
}

/** Where the user dropped the launcher last; the phone remembers it. */
function useSpot() {
  const [spot, setSpot] = useState<FloatSpot | null>(null);
  const [spotRead, setSpotRead] = useState(false);
  useEffect(() => {
    let mounted = true;
    void recall(FLOAT_SPOT_KEY).then((stored) => {
      if (!mounted) return;
      // Spot and flag are set together, so the first placement already knows the stored spot.
      setSpot(parseFloatSpot(stored));
      setSpotRead(true);
    });
    return () => {
      mounted = false;
    };
  }, []);
  const keepSpot = ({ side, fromBottom }: FloatSpot) => {
    // State changes at once and the write follows in the background, so the launcher doesn't wait
    // for storage.
    setSpot({ side, fromBottom });
    void remember(FLOAT_SPOT_KEY, JSON.stringify({ side, fromBottom }));
  };
  return { spot, spotRead, keepSpot };
}

/**
 * Shadow and clipping sit on separate views: the face hides its overflow, and the launcher around
 * it carries the shadow.
 */
const styles = StyleSheet.create({
  launcher: {
    position: 'absolute',
    left: 0,
    bottom: 0,
    boxShadow: '0px 10px 15px rgba(0,0,0,0.35)',
  },
  face: {
    flexDirection: 'row',
    alignItems: 'center',
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.14)',
    backgroundColor: '#08090B',
  },
  box: { height: HEIGHTS.box, gap: 10, paddingLeft: 14, paddingRight: 16 },
  logo: { width: HEIGHTS.logo, height: HEIGHTS.logo, justifyContent: 'center' },
});

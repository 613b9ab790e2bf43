/*
 * Draws a photo that can be pinched, double-tapped and dragged, with a spinner while it loads and
 * a retry banner once loading has failed. The gestures write to shared values, which the animated
 * style turns into a transform without drawing the component again. Each gesture starts from the
 * saved scale or offset that the last one left behind, so those must be brought up to date when a
 * gesture ends. Loading runs apart from this, in `usePictureLoad`.
 */
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { motion } from '../base/motion';
import { colors, PAGE_PAD } from '../base/tokens';
import { RetryBanner } from '../states/retry-banner';
import { SpokenImage } from './spoken-image';

const MAX_ZOOM = 6;
const TAP_ZOOM = 3;
const TAP_SLOP = 10;

/** Made here, since the gestures run where `motion` can't be called. */
const SETTLE = motion.timing();

type ZoomableImageProps = {
  uri: string;
  /** What a screen reader says of the picture. */
  label?: string;
  /** After a single tap. */
  onTap?: () => void;
};

/** A photo to zoom by pinch or double tap, and to drag while it is zoomed. */
export function ZoomableImage({ uri, label = 'Photo', onTap }: ZoomableImageProps) {
  const { width, height } = useWindowDimensions();
  const load = usePictureLoad(uri);
  const scale = useSharedValue(1);
  const savedScale = useSharedValue(1);
  const translateX = useSharedValue(0);
  const translateY = useSharedValue(0);
  const savedX = useSharedValue(0);
  const savedY = useSharedValue(0);

  // Takes the resting zoom as an argument because after a double tap `scale` is still on its way
  // there. Back at 1 the photo glides to the centre, while the saved offsets drop to 0 at once, so
  // the next drag counts from the centre.
  function settleAt(zoom: number) {
    'worklet';
    savedScale.value = zoom;
    if (zoom > 1) return;
    translateX.value = withTiming(0, SETTLE);
    translateY.value = withTiming(0, SETTLE);
    savedX.value = 0;
    savedY.value = 0;
  }

  const pinch = Gesture.Pinch()
    .onUpdate((event) => {
      // `event.scale` starts at 1 with each pinch, so it multiplies the saved zoom: 2 spread by
      // 1.5 gives 3, and by 4 gives 8, held at 6.
      scale.value = Math.min(MAX_ZOOM, Math.max(1, savedScale.value * event.scale));
    })
    .onEnd(() => settleAt(scale.value));

  const drag = Gesture.Pan()
    .maxPointers(1)
    .onUpdate((event) => {
      // Half of what the zoom adds to the width: 400 wide at zoom 3 may move 400 either way, which
      // brings the photo's frame edge to the screen's edge. At zoom 1 the limit is 0, so nothing
      // moves.
      const maxX = (width * (scale.value - 1)) / 2;
      const maxY = (height * (scale.value - 1)) / 2;
      translateX.value = Math.min(maxX, Math.max(-maxX, savedX.value + event.translationX));
      translateY.value = Math.min(maxY, Math.max(-maxY, savedY.value + event.translationY));
    })
    .onEnd(() => {
      savedX.value = translateX.value;
      savedY.value = translateY.value;
    });

  // Without a limit a quick drag would count as a tap, and close the viewer.
  const doubleTap = Gesture.Tap()
    .numberOfTaps(2)
    .maxDistance(TAP_SLOP)
    .onEnd(() => {
      const target = scale.value > 1 ? 1 : TAP_ZOOM;
      scale.value = withTiming(target, SETTLE);
      settleAt(target);
    });

  const singleTap = Gesture.Tap()
    .maxDistance(TAP_SLOP)
    .onEnd((_event, success) => {
      // Gesture callbacks run on the UI thread, and `onTap` is an ordinary function that has to be
      // called on the React Native one.
      if (success && onTap) scheduleOnRN(onTap);
    });

  // The single tap waits until the double tap has failed; otherwise the first tap of a pair would
  // already call `onTap`.
  const taps = onTap ? Gesture.Exclusive(doubleTap, singleTap) : doubleTap;
  // The offsets come before the scale, so they count in screen points and match the drag limits.
  const moved = useAnimatedStyle(() => ({
    transform: [{ translateX: translateX.value }, { translateY: translateY.value }, { scale: scale.value }],
  }));

  return (
    <View style={{ flex: 1 }}>
      <GestureDetector gesture={Gesture.Simultaneous(pinch, drag, taps)}>
        <View style={{ flex: 1, overflow: 'hidden' }}>
          <Animated.View style={[{ flex: 1 }, moved]}>
            {/* Otherwise Android reads a photo no larger than its view, and a receipt blurs as it is zoomed. */}
            <SpokenImage
              key={load.key}
              source={{ uri }}
              onLoad={load.onLoad}
              onError={load.onError}
              resizeMode="contain"
              resizeMethod="scale"
              label={label}
              style={{ flex: 1 }}
            />
          </Animated.View>
        </View>
      </GestureDetector>
      {load.phase !== 'shown' && (
        <View pointerEvents="box-none" style={styles.above}>
          {load.phase === 'loading' ? (
            <ActivityIndicator color={colors.onInk} />
          ) : (
            <RetryBanner message="Couldn’t load the photo." onRetry={load.retry} />
          )}
        </View>
      )}
    </View>
  );
}

/** One lost answer is asked for once more by itself. */
function usePictureLoad(uri: string) {
  const [tries, setTries] = useState(0);
  // The result is kept with its `uri`, so another photo reads as loading without a reset.
  const [ended, setEnded] = useState<{ uri: string; phase: 'shown' | 'failed' } | null>(null);
  const again = () => setTries((count) => count + 1);
  return {
    phase: ended?.uri === uri ? ended.phase : 'loading',
    key: tries,
    onLoad: () => setEnded({ uri, phase: 'shown' }),
    // An even count asks again and an odd one gives up: errors at 0 and 1 end in failure, and a
    // retry moves on to 2, which allows two more attempts. Each new count changes the image's key,
    // which mounts it afresh.
    onError: () => (tries % 2 ? setEnded({ uri, phase: 'failed' }) : again()),
    retry() {
      // Clears the failure first, so the spinner takes the banner's place during the new attempt.
      setEnded(null);
      again();
    },
  };
}

const styles = StyleSheet.create({
  above: { ...StyleSheet.absoluteFill, justifyContent: 'center', padding: PAGE_PAD },
});

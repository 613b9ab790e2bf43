/*
 * Draws a one-line label that finds its own place beside a rectangle. It first renders invisibly
 * in the corner to learn its size; the layout then sets the size, which lets the effect work out a
 * spot and write it to shared values that the animated style reads. The first spot is taken at
 * once with a fade, later ones by a spring.
 */
import { useEffect, useRef, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { colors, radius, space, Text } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { BUBBLE_MARGIN, placeBubble, type Rect } from './place-bubble';

const SPRING = { damping: 22, stiffness: 320, mass: 0.6 };
/**
 * How many points below its spot the bubble starts; the distance shrinks to nothing as it fades
 * in.
 */
const RISE = 4;
/**
 * A layout that differs by less than this keeps the held object, so React sees no change and the
 * effect doesn't run again: 60 to 60.3 is ignored, 60 to 60.5 is taken.
 */
const SIZE_TOLERANCE = 0.5;

/** A name beside a face; it springs along when the face changes. */
export function NameBubble({ text, rect }: { text: string; rect: Rect }) {
  const { width } = useWindowDimensions();
  const { top } = useSafeAreaInsets();
  const [size, setSize] = useState<{ width: number; height: number } | null>(null);
  const left = useSharedValue(0);
  const topEdge = useSharedValue(0);
  const presence = useSharedValue(0);
  const placed = useRef(false);

  useEffect(() => {
    // Centring needs the bubble's width, so nothing is placed before the first layout.
    if (!size) return;
    const spot = placeBubble(rect, size, { width, top });
    // The first placing must jump, or the bubble would fly in from the corner. With reduced motion
    // every later one jumps too.
    if (placed.current && !reduceMotion()) {
      left.value = withSpring(spot.left, SPRING);
      topEdge.value = withSpring(spot.top, SPRING);
      return;
    }
    left.value = spot.left;
    topEdge.value = spot.top;
    presence.value = reduceMotion() ? 1 : withTiming(1, { duration: 150, easing: Easing.out(Easing.quad) });
    placed.current = true;
  }, [rect, size, width, top, left, topEdge, presence]);

  // Halfway through the fade the bubble is 2 points low and at 0.98 of its size.
  const style = useAnimatedStyle(() => ({
    opacity: presence.value,
    transform: [
      { translateX: left.value },
      { translateY: topEdge.value + RISE * (1 - presence.value) },
      { scale: 0.96 + 0.04 * presence.value },
    ],
  }));

  return (
    <Animated.View
      onLayout={({ nativeEvent: { layout } }) =>
        setSize((held) =>
          held &&
          Math.abs(held.width - layout.width) < SIZE_TOLERANCE &&
          Math.abs(held.height - layout.height) < SIZE_TOLERANCE
            ? held
            : { width: layout.width, height: layout.height },
        )
      }
      style={[
        {
          position: 'absolute',
          left: 0,
          top: 0,
          maxWidth: width - 2 * BUBBLE_MARGIN,
          paddingHorizontal: space[3],
          paddingVertical: 6,
          borderRadius: radius.full,
          backgroundColor: colors.text,
        },
        style,
      ]}
    >
      <Text variant="caption" color={colors.onInk} numberOfLines={1}>
        {text}
      </Text>
    </Animated.View>
  );
}

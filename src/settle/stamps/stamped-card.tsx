import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { hapticStamp } from '@/platform/haptics';
import { colors, radius, space, Text } from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { reduceMotion, STAMP_DROP } from '@/ui/base/motion';
import { type SettleStamp, stampLabel } from './settle-stamp';

const TILT = '-9deg';

/** Between the stamp and the card's right edge. */
const EDGE = space[4];
const REST_OPACITY = 0.92;
const FADE_MS = 90;
/** In place of the drop, for those who want less movement. */
const STILL_FADE_MS = 200;
const THUD = { down: 2, downMs: 60, backMs: 180, easing: Easing.out(Easing.quad) };

type StampedCardProps = {
  stamp: SettleStamp | null;
  /** The words need the card's whole width. */
  wide?: boolean;
  /** How much of the card's width, from its right edge, belongs to the stamp. */
  onStampWidth?: (width: number) => void;
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
};

/** A card that may carry a rubber stamp. */
export function StampedCard({ stamp, wide = false, onStampWidth, children, style }: StampedCardProps) {
  const stampBelow = useLargeLetters() || wide;
  const shift = useSharedValue(0);
  const shiftStyle = useAnimatedStyle(() => ({ transform: [{ translateY: shift.value }] }));

  function thud(): void {
    const { down, downMs, backMs, easing } = THUD;
    shift.value = withSequence(
      withTiming(down, { duration: downMs, easing }),
      withTiming(0, { duration: backMs, easing }),
    );
  }

  return (
    <Animated.View style={[styles.card, style, shiftStyle]}>
      {children}
      {stamp && (
        <View
          onLayout={({ nativeEvent }) =>
            onStampWidth?.(stampBelow ? 0 : Math.ceil(nativeEvent.layout.width) + EDGE)
          }
          style={[styles.stampPlace, stampBelow ? styles.below : styles.beside]}
        >
          <Stamp key={`${stamp.big} ${stamp.small}`} stamp={stamp} thud={thud} />
        </View>
      )}
    </Animated.View>
  );
}

function Stamp({ stamp, thud }: { stamp: SettleStamp; thud: () => void }) {
  const dropStyle = useDrop(stamp, thud);
  return (
    <Animated.View
      accessible
      accessibilityRole="text"
      aria-label={stampLabel(stamp)}
      aria-live={stamp.fresh ? 'polite' : undefined}
      style={[styles.stamp, dropStyle]}
    >
      <Text variant="title2" color={colors.positive} allowFontScaling={false}>
        {stamp.big}
      </Text>
      <Text variant="micro" color={colors.positive} allowFontScaling={false}>
        {stamp.small}
      </Text>
    </Animated.View>
  );
}

/** Lets a stamp that is fresh when it first shows fall onto its card, once. */
function useDrop({ fresh = false, onLanded }: SettleStamp, thud: () => void) {
  const [drops] = useState(fresh);
  const [still] = useState(reduceMotion);
  const scale = useSharedValue(drops && !still ? STAMP_DROP.fromScale : 1);
  const opacity = useSharedValue(drops ? 0 : REST_OPACITY);

  const land = useRef(() => {});
  useEffect(() => {
    land.current = () => {
      hapticStamp();
      if (!still) thud();
      onLanded?.();
    };
  });

  useEffect(() => {
    if (!drops) return;
    const { delay, dropMs, landMs, easing } = STAMP_DROP;
    // The fade is no movement, so it runs either way.
    const fade = { duration: still ? STILL_FADE_MS : FADE_MS, reduceMotion: ReduceMotion.Never };
    opacity.value = withDelay(delay, withTiming(REST_OPACITY, fade), ReduceMotion.Never);
    if (!still) scale.value = withDelay(delay, withTiming(1, { duration: dropMs, easing }));
    const timer = setTimeout(() => land.current(), delay + (still ? STILL_FADE_MS : landMs));
    return () => clearTimeout(timer);
  }, [drops, still, opacity, scale]);

  return useAnimatedStyle(() => ({
    opacity: opacity.value,
    transform: [{ rotate: TILT }, { scale: scale.value }],
  }));
}

const styles = StyleSheet.create({
  card: { borderRadius: radius.md, backgroundColor: colors.card, overflow: 'hidden' },
  stampPlace: { pointerEvents: 'none' },
  beside: { position: 'absolute', top: 0, bottom: 0, right: EDGE, justifyContent: 'center' },
  below: { alignSelf: 'flex-end', marginRight: EDGE, marginVertical: space[3] },
  stamp: {
    alignItems: 'center',
    paddingVertical: space[1],
    paddingHorizontal: space[3],
    borderWidth: 2.5,
    borderRadius: radius.sm,
    borderColor: colors.positive,
  },
});

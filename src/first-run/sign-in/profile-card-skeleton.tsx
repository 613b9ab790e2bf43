/*
 * Draws an empty profile card whose two bars are crossed by a strip of light. A bar first measures
 * itself, then moves the strip by a shared value that counts in bar lengths. When `useStill` is
 * true there is neither strip nor movement.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import { duration, motion } from '@/ui/base/motion';
import { BrandGlyph } from '@/ui/icons/brand-mark';
import { DashedSeat } from '../setup-chrome';
import { castShadow, MARIGOLD, NAVY, SUNK, useStill, WHITE } from '../story-kit';

/** Where the new account's name and photo will stand. A light crosses it once. */
export function ProfileCardSkeleton({ shimmer }: { shimmer: boolean }) {
  // The second bar starts 80 ms after the first, so the light seems to travel down the card.
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.card}>
      <DashedSeat size={48} />
      <View style={{ flex: 1, gap: 7 }}>
        <ShimmerLine width="62%" height={10} color="#E6E6E9" play={shimmer} delay={700} />
        <ShimmerLine width="40%" height={8} color={SUNK} play={shimmer} delay={780} />
      </View>
      <View style={styles.tile}>
        <BrandGlyph size={22} color={MARIGOLD} />
      </View>
    </View>
  );
}

type ShimmerLineProps = {
  width: `${number}%`;
  height: number;
  color: string;
  play: boolean;
  delay: number;
};

function ShimmerLine({ width, height, color, play, delay }: ShimmerLineProps) {
  const still = useStill();
  const [length, setLength] = useState(0);
  // At -1 the strip stands 1.4 lengths to the left, at 1 as far to the right. On a bar of 200 that
  // is -280 to 280, and the strip is 90 wide, so it is clipped from sight at both ends.
  const x = useSharedValue(-1);
  useEffect(() => {
    // Until layout has run the length is 0, and the only crossing would be spent on a bar without
    // width.
    if (still || !play || !length) return;
    // The value is never set back: once it is 1, playing again moves nothing.
    x.value = withDelay(delay, withTiming(1, motion.timing(2 * duration.slow)));
  }, [still, play, length, delay, x]);
  const crossing = useAnimatedStyle(() => ({ transform: [{ translateX: x.value * length * 1.4 }] }));
  return (
    <View
      onLayout={({ nativeEvent }) => setLength(nativeEvent.layout.width)}
      style={{ width, height, borderRadius: 999, overflow: 'hidden', backgroundColor: color }}
    >
      {!still && <Animated.View style={[styles.light, crossing]} />}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 14,
    borderRadius: 20,
    backgroundColor: WHITE,
    ...castShadow(0.18, 16, 12),
  },
  tile: {
    width: 40,
    height: 40,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: NAVY,
  },
  light: { width: '45%', height: '100%', backgroundColor: 'rgba(255,255,255,0.75)' },
});

/*
 * Draws the round places of people: a dashed circle for a seat still open, and the user's own
 * face. The face begins as initials on a colour picked from the id or name, with the photo above
 * them at zero opacity. When the photo loads, its address is remembered and it fades in; that
 * address then tells a repeated load from a new photo, and lets the colour behind go once the fade
 * is over.
 */
import { useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { personColor } from '@/ui';
import { motion, ms } from '@/ui/base/motion';
import { FAINT, Glyph24, MARIGOLD, T } from '../story-kit';
import { FIELD_EDGE_STRONG, GLYPH, PAGE } from './tokens';

type DashedSeatProps = { size: number; glyph?: boolean };

/** A place in the house that nobody has taken yet. */
export function DashedSeat({ size, glyph = true }: DashedSeatProps) {
  // The radius stops 0.75 short of the edge, half the stroke's width, so the dashes aren't cut
  // off.
  return (
    <View style={{ width: size, height: size, alignItems: 'center', justifyContent: 'center' }}>
      <Svg width={size} height={size} style={StyleSheet.absoluteFill}>
        <Circle
          cx={size / 2}
          cy={size / 2}
          r={size / 2 - 0.75}
          fill={PAGE}
          stroke={FIELD_EDGE_STRONG}
          strokeWidth={1.5}
          strokeDasharray="4 3"
        />
      </Svg>
      {glyph && (
        // Positioned, or browsers would draw it below the circle.
        <View style={{ position: 'relative', zIndex: 1 }}>
          <Glyph24 d={GLYPH.person} size={Math.round(size * 0.42)} color={FAINT} />
        </View>
      )}
    </View>
  );
}

/** The first letters of the first and the last word. */
function initialsFrom(name: string | null | undefined): string {
  // "Ana Maria Silva" gives AS and "Ana" gives A; a missing or blank name gives an empty string.
  const words = name?.trim().split(/\s+/).filter(Boolean) ?? [];
  const letters = words.length > 1 ? [words[0]!, words[words.length - 1]!] : words;
  // Spreading a word splits it by code points, so a character made of two surrogates isn't cut in
  // half.
  return letters
    .map((word) => [...word][0])
    .join('')
    .toUpperCase();
}

type MyPhotoProps = {
  id?: string | null;
  name?: string | null;
  uri?: string | null;
  size: number;
  ring?: boolean;
  /** The photo has appeared, once for each. */
  onShown?: () => void;
};

/** The user's own face; initials stand there until the photo has loaded. */
export function MyPhoto({ id, name, uri, size, ring = false, onShown }: MyPhotoProps) {
  // Holds the address instead of a flag, so another uri counts as not shown from its first render.
  const [shown, setShown] = useState<string | null>(null);
  const opacity = useSharedValue(0);
  const visible = useAnimatedStyle(() => ({ opacity: opacity.value }));
  // An empty id or name is passed over just like a missing one.
  const { bg, fg } = personColor(id || name || 'you');
  const isShown = Boolean(uri) && uri === shown;
  // Under the photo it would show as a line around it.
  const ground = useAnimatedStyle(() => ({
    backgroundColor: isShown && opacity.value === 1 ? 'transparent' : bg,
  }));
  // The ring takes 2 on either side: a size of 40 leaves 36 for the face.
  const inner = ring ? size - 4 : size;
  const round = { width: inner, height: inner, borderRadius: inner / 2 };

  function show(): void {
    // A second load of the same uri ends here, without another fade or call to onShown.
    if (!uri || isShown) return;
    setShown(uri);
    opacity.value = withTiming(1, motion.timing(ms(motion.base)));
    onShown?.();
  }

  return (
    <View
      style={{
        width: size,
        height: size,
        borderRadius: size / 2,
        borderWidth: ring ? 2 : 0,
        borderColor: MARIGOLD,
      }}
    >
      <Animated.View style={[round, styles.face, ground]}>
        <T size={Math.round(inner * 0.36)} line={Math.round(inner * 0.44)} weight="600" color={fg}>
          {initialsFrom(name)}
        </T>
        {uri && (
          <Animated.View style={[StyleSheet.absoluteFill, visible]}>
            <Image source={{ uri }} onLoad={show} accessibilityIgnoresInvertColors alt="" style={round} />
          </Animated.View>
        )}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  face: { overflow: 'hidden', alignItems: 'center', justifyContent: 'center' },
});

/*
 * Puts a photo behind a screen and darkens it so that light words can be read on it. From the
 * bottom up lie the ground colour, the photo, the optional shade and two gradients, one for each
 * end of the screen. The stack takes no touches and is hidden from screen readers.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { palette } from '@/ui/base/palette';
import { useKenBurns } from './drift';
import { backdropFrame } from './photo-geometry';

const photo = require('../../../assets/onboarding/sign-in-bg.jpg');

export const SIGN_IN_GROUND = palette.pine;

/**
 * Bare channels, so that one tone can be put into colours of different opacity.
 */
const SHADE = '8,14,12';

type SignInBackdropProps = {
  /** Lets the photo move slowly. */
  drift?: boolean;
  /** Darkens the photo, from 0 to 1. */
  shade?: SharedValue<number>;
};

/** The photo behind the dark screens of the first run. */
export function SignInBackdrop({ drift = false, shade }: SignInBackdropProps) {
  // The frame follows the window: 400 × 800 gives a photo of 450 × 800 that begins 15 points left
  // of the edge.
  const { width, height } = useWindowDimensions();
  const image = (
    <Image source={photo} fadeDuration={0} style={[styles.photo, backdropFrame(width, height)]} />
  );
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      style={[StyleSheet.absoluteFill, styles.ground]}
    >
      {drift ? <Drifting>{image}</Drifting> : image}
      {shade && <Shade amount={shade} />}
      <LinearGradient colors={['rgba(0,0,0,0.45)', 'rgba(0,0,0,0)']} style={styles.top} />
      <LinearGradient
        colors={[`rgba(${SHADE},0)`, `rgba(${SHADE},0.7)`, `rgba(${SHADE},0.94)`]}
        locations={[0, 0.55, 1]}
        style={styles.bottom}
      />
    </View>
  );
}

/**
 * A component of its own, because a hook can't be called conditionally: without `drift` it isn't
 * mounted and no animation runs.
 */
function Drifting({ children }: { children: ReactNode }) {
  return <Animated.View style={[StyleSheet.absoluteFill, useKenBurns()]}>{children}</Animated.View>;
}

function Shade({ amount }: { amount: SharedValue<number> }) {
  const opacity = useAnimatedStyle(() => ({ opacity: amount.value }));
  return <Animated.View style={[StyleSheet.absoluteFill, styles.shade, opacity]} />;
}

const styles = StyleSheet.create({
  ground: { backgroundColor: SIGN_IN_GROUND, overflow: 'hidden' },
  photo: { position: 'absolute' },
  shade: { backgroundColor: `rgb(${SHADE})` },
  top: { position: 'absolute', top: 0, left: 0, right: 0, height: 180 },
  bottom: { position: 'absolute', bottom: 0, left: 0, right: 0, height: 560 },
});

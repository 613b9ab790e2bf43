/*
 * Lays a light over a card and fades it in and out with `active`. `present` keeps the beam mounted
 * until the fade out has ended: turning active sets it at once, and only a finished fade to 0
 * clears it, which also stops the clock. The layers wait until layout has reported a size, and
 * with reduced motion nothing is drawn at all.
 */
import { useEffect, useId, useState } from 'react';
import { View } from 'react-native';
import Animated, {
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { clamp01 } from '../base/clamp01';
import { reduceMotion } from '../base/motion';
import { colors } from '../base/tokens';
import { BeamLayers } from './beam-layers';
import { FADE_IN_MS, FADE_OUT_MS } from './beam-palette';
import { useRunningClock } from './running-clock';

const FADE_EASE = Easing.bezier(0.25, 0.1, 0.25, 1);

type BorderBeamProps = {
  active: boolean;
  /** Of the card's outer corners. */
  radius: number;
  /** Of the card's border. */
  borderWidth?: number;
  /** From 0 to 1. */
  strength?: number;
};

/**
 * A light that runs along a card's edge while something is worked out for it. It is the card's first child and
 * covers its border too; the card itself tells screen readers that it is busy.
 */
export function BorderBeam({ active, radius, borderWidth = 1, strength = 0.7 }: BorderBeamProps) {
  const [still] = useState(reduceMotion);
  const [present, setPresent] = useState(active);
  // Set while rendering, so that the beam is there as soon as `active` turns true; the check on
  // `present` keeps this from looping.
  if (active && !present) setPresent(true);

  const fade = useSharedValue(0);
  useEffect(() => {
    // `still` already deals with reduced motion, so the fade must not be skipped on top of that.
    const config = { easing: FADE_EASE, reduceMotion: ReduceMotion.Never };
    if (active) fade.value = withTiming(1, { ...config, duration: FADE_IN_MS });
    else
      fade.value = withTiming(0, { ...config, duration: FADE_OUT_MS }, (finished) => {
        // A fade in that cuts this one short ends it with `finished` false, and the beam stays
        // mounted. The callback runs on the UI thread, so the change of state is handed back to
        // React's.
        if (finished) scheduleOnRN(setPresent, false);
      });
  }, [active, fade]);
  const faded = useAnimatedStyle(() => ({ opacity: fade.value }));

  const clock = useRunningClock(present && !still, 0, 1);
  const [size, setSize] = useState({ width: 0, height: 0 });
  const uid = `beam${useId().replace(/[^a-z\d]/gi, '')}`;

  if (!present || still) return null;
  return (
    <Animated.View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      onLayout={({ nativeEvent: { layout } }) => {
        // A repeated layout of the same size must not cause another render.
        if (layout.width === size.width && layout.height === size.height) return;
        setSize({ width: layout.width, height: layout.height });
      }}
      style={[
        {
          position: 'absolute',
          inset: -borderWidth,
          borderRadius: radius,
          overflow: 'hidden',
          backgroundColor: colors.card,
          pointerEvents: 'none',
        },
        faded,
      ]}
    >
      {size.width > 0 && size.height > 0 && (
        <BeamLayers
          id={uid}
          width={size.width}
          height={size.height}
          radius={radius}
          borderWidth={borderWidth}
          strength={clamp01(strength)}
          clock={clock}
        />
      )}
      <View
        style={{
          position: 'absolute',
          inset: 0,
          borderRadius: radius,
          borderWidth,
          borderColor: colors.border,
        }}
      />
    </Animated.View>
  );
}

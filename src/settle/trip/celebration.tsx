/*
 * Throws fourteen pieces of confetti from a point above the middle of the screen and calls
 * `onDone` when they have flown or a press cuts them short. One shared clock runs from 0 to 1, and
 * each piece works out its place, turn and opacity from it, so stopping the clock stops them all.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { colors } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { useSteady } from '@/ui/base/use-steady';
import { Press } from '@/ui/controls/press';

const PIECES = 14;
const BURST_MS = 1500;
/**
 * Pulls with the square of the clock. The piece with index 7 flies straight up at speed 229: at
 * 0.3 it is about 35 above its start, at 1 it is 151 below.
 */
const GRAVITY = 380;
/**
 * A value of the clock, not of time: with the easing, 0.7 is reached after about 680 of the 1500
 * ms. At 0.85 a piece is half faded.
 */
const FADE_FROM = 0.7;
const PALETTE = [colors.tripAccent, colors.tripDeep, colors.positive];

/**
 * `angle` is in radians, and between π and 2π it points upwards, as y grows downwards. `spin` is
 * the degrees turned by the end.
 */
type Confetto = { angle: number; speed: number; size: number; color: string; spin: number };

/** Thrown in a half circle upwards, each a little different. */
const CONFETTI = Array.from(
  { length: PIECES },
  (_, i): Confetto => ({
    angle: Math.PI + (i / PIECES) * Math.PI + ((i % 3) - 1) * 0.12,
    speed: 150 + ((37 * i) % 90),
    size: 7 + 2 * (i % 3),
    color: PALETTE[i % 3]!,
    spin: (i % 2 ? -1 : 1) * (180 + ((53 * i) % 180)),
  }),
);

/** A burst of confetti over the whole screen; a press ends it. For those who want less movement it is over at once. */
export function Celebration({ onDone }: { onDone: () => void }) {
  const [still] = useState(reduceMotion);
  const clock = useSharedValue(0);
  const finish = useSteady(onDone);

  useEffect(() => {
    if (still) return finish();
    clock.value = withTiming(1, { duration: BURST_MS, easing: Easing.out(Easing.quad) }, (ended) => {
      // `ended` is false after a cancel, so a press or an unmount doesn't call `finish` from here
      // as well. The callback runs on the UI thread, hence the hop.
      if (ended) scheduleOnRN(finish);
    });
    return () => cancelAnimation(clock);
  }, [still, clock, finish]);

  if (still) return null;
  return (
    <Press
      label="Skip celebration"
      onPress={() => {
        cancelAnimation(clock);
        finish();
      }}
      style={StyleSheet.absoluteFill}
    >
      {CONFETTI.map((piece) => (
        <Piece key={piece.angle} piece={piece} clock={clock} />
      ))}
    </Press>
  );
}

function Piece({ piece, clock }: { piece: Confetto; clock: SharedValue<number> }) {
  const { width, height } = useWindowDimensions();
  const { angle, speed, size, color, spin } = piece;
  const flight = useAnimatedStyle(() => {
    const t = clock.value;
    return {
      opacity: t < FADE_FROM ? 1 : 1 - (t - FADE_FROM) / (1 - FADE_FROM),
      transform: [
        { translateX: Math.cos(angle) * speed * t },
        { translateY: Math.sin(angle) * speed * t + GRAVITY * t * t },
        { rotate: `${spin * t}deg` },
        { scale: 0.6 + 0.4 * Math.min(1, 4 * t) },
      ],
    };
  });
  return (
    <Animated.View
      style={[
        {
          position: 'absolute',
          left: width / 2,
          top: 0.38 * height,
          width: size,
          height: size,
          borderRadius: size === 7 ? size / 2 : 2,
          backgroundColor: color,
          pointerEvents: 'none',
        },
        flight,
      ]}
    />
  );
}

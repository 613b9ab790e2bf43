/*
 * Draws the orb as one animated view for each lattice point. The clock feeds a single derived
 * frame state, which the styles of all dots read on the UI thread, so a tick of the clock needs no
 * render in React.
 */
import Animated, { type SharedValue, useAnimatedStyle, useDerivedValue } from 'react-native-reanimated';
import { colors } from '../base/tokens';
import { type OrbTuning, rubikDot, rubikFrameState, rubikMaxRadius } from './orb-engine';

type Orb = {
  size: number;
  tuning: OrbTuning;
  moves: readonly number[];
  lattice: readonly number[];
};

export type OrbDotsProps = {
  orb: Orb;
  /** The side of the square to draw. */
  width: number;
  /** Orb time. */
  clock: SharedValue<number>;
};

/** One disc for each dot, laid out once; frames only move, scale and fade it. */
export function OrbDots({ orb, width, clock }: OrbDotsProps) {
  const { moveCount } = orb.tuning;
  const frame = useDerivedValue(() => rubikFrameState(clock.value, moveCount));
  const dots = [];
  for (let i = 0; i < orb.lattice.length; i += 3) {
    // The lattice is a flat list of x, y and z, hence the steps of three. Dots are worked out in a
    // square of `orb.size`: a size of 64 drawn 96 wide gives a zoom of 1.5.
    dots.push(<Dot key={i} orb={orb} index={i} zoom={width / orb.size} frame={frame} />);
  }
  return dots;
}

type DotProps = { orb: Orb; index: number; zoom: number; frame: Readonly<SharedValue<number[]>> };

function Dot({ orb: { size, tuning, moves, lattice }, index, zoom, frame }: DotProps) {
  const x = lattice[index]!;
  const y = lattice[index + 1]!;
  const z = lattice[index + 2]!;
  const largest = rubikMaxRadius(size, tuning);
  const radius = largest * zoom;

  const placed = useAnimatedStyle(() => {
    // A near dot in the twisting slice can have a `white` below 0, such as 0.62 - 0.54 - 0.14 =
    // -0.06, so the opacity is capped at 1.
    const dot = rubikDot(x, y, z, moves, frame.value, size, tuning);
    return {
      opacity: Math.min(1, 1 - dot.white),
      transform: [{ translateX: dot.x * zoom }, { translateY: dot.y * zoom }, { scale: dot.r / largest }],
    };
  });

  return (
    <Animated.View
      style={[
        {
          position: 'absolute',
          left: -radius,
          top: -radius,
          width: 2 * radius,
          height: 2 * radius,
          borderRadius: radius,
          backgroundColor: colors.text,
        },
        placed,
      ]}
    />
  );
}

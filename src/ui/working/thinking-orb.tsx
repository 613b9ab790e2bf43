import { useMemo, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { reduceMotion } from '../base/motion';
import { OrbDots } from './orb-dots';
import { latticePoints, rubikMoves, rubikTuning } from './orb-engine';
import { useRunningClock } from './running-clock';

const LABELS = {
  working: 'Working…',
  searching: 'Searching…',
  solving: 'Solving…',
  listening: 'Listening…',
  connecting: 'Connecting…',
  weaving: 'Weaving…',
  composing: 'Composing…',
  breathing: 'Thinking…',
  shaping: 'Shaping…',
};

/** The orb time of the still pose, with which every orb begins. */
const STILL = 0.6;

type ThinkingOrbProps = {
  /** Only changes what a screen reader says. */
  state?: keyof typeof LABELS;
  /** Decides on the number and weight of the dots. */
  size?: number;
  /** The side of the square that is drawn, when it is another one. */
  displaySize?: number;
  speed?: number;
  paused?: boolean;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
};

/** A turning sphere of dots: work is under way. */
export function ThinkingOrb({
  state = 'working',
  size = 64,
  displaySize = size,
  speed = 1,
  paused = false,
  accessibilityLabel = LABELS[state],
  style,
}: ThinkingOrbProps) {
  const [still] = useState(reduceMotion);
  const orb = useMemo(() => {
    const tuning = rubikTuning(size);
    return {
      size,
      tuning,
      moves: rubikMoves(tuning.moveCount),
      lattice: latticePoints(tuning.latRings, tuning.lonDensity),
    };
  }, [size]);
  const clock = useRunningClock(!paused && !still, STILL, (orb.tuning.speed * (speed || 1)) / 1000);

  return (
    <View
      accessible
      accessibilityRole="image"
      aria-label={accessibilityLabel}
      style={[{ width: displaySize, height: displaySize }, style]}
    >
      <OrbDots orb={orb} width={displaySize} clock={clock} />
    </View>
  );
}

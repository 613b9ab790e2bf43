import { useState } from 'react';
import Animated, { useAnimatedProps } from 'react-native-reanimated';
import { Path, Polygon } from 'react-native-svg';
import { useSwitchedOn } from '@/first-run/story-kit';
import { duration } from '@/ui/base/motion';
import { curveLength } from './curve-length';

const AnimatedPath = Animated.createAnimatedComponent(Path);
const AnimatedPolygon = Animated.createAnimatedComponent(Polygon);

/** The head appears while the line reaches it. */
const HEAD_DELAY = duration.slow - duration.instant / 2;

type ArrowProps = {
  /** The line: a path of one curve. */
  d: string;
  /** The corners of the head. */
  head: readonly (readonly [x: number, y: number])[];
  color: string;
  /** Draws it. Once drawn, it stays. */
  on: boolean;
};

/** An arrow of a money map that is drawn from its payer to its receiver. */
export function Arrow({ d, head, color, on }: ArrowProps) {
  const [drawn, setDrawn] = useState(on);
  if (on && !drawn) setDrawn(true);
  const line = useSwitchedOn(drawn, duration.slow);
  const tip = useSwitchedOn(drawn, duration.instant, HEAD_DELAY);
  const length = curveLength(d);
  const lineLook = useAnimatedProps(() => ({ strokeDashoffset: length * (1 - line.value) }));
  const tipLook = useAnimatedProps(() => ({ fillOpacity: tip.value }));
  return (
    <>
      <AnimatedPath
        d={d}
        fill="none"
        stroke={color}
        strokeWidth={1.6}
        strokeLinecap="round"
        strokeDasharray={`${length} ${length}`}
        animatedProps={lineLook}
      />
      <AnimatedPolygon points={head.join(' ')} fill={color} animatedProps={tipLook} />
    </>
  );
}

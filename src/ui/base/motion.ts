import { useEffect } from 'react';
import {
  Easing,
  ReduceMotion,
  useReducedMotion,
  type WithSpringConfig,
  type WithTimingConfig,
} from 'react-native-reanimated';

/** Milliseconds. */
export const duration = { instant: 120, fast: 200, base: 280, slow: 420 } as const;

/** A fast start and a long gentle settle. */
export const easing = Easing.bezier(0.2, 0.8, 0.2, 1);

export const spring = { damping: 18, stiffness: 180, mass: 0.9 } as const satisfies WithSpringConfig;

/** How a fresh stamp comes down, in milliseconds; `landMs` counts from the start of the drop. */
export const STAMP_DROP = {
  delay: 150,
  dropMs: 260,
  landMs: 160,
  fromScale: 2.2,
  easing: Easing.out(Easing.back(2)),
} as const;

export const motion = {
  ...duration,
  easing,
  spring,
  timing: (time: number = duration.base): WithTimingConfig => ({ duration: time, easing }),
  /** Also runs for those who want less motion, who would otherwise see nothing but its end. */
  fade: (time: number): WithTimingConfig => ({ duration: time, easing, reduceMotion: ReduceMotion.Never }),
};

let reduced = false;

/** Whether the user asked the phone for less movement. Ask when an animation begins: nothing redraws by it. */
export function reduceMotion(): boolean {
  return reduced;
}

/** The duration, or none under reduced motion. */
export function ms(time: number): number {
  return reduced ? 0 : time;
}

/** For the root of the app alone: reads the phone's setting and keeps `reduceMotion` in step with it. */
export function useRootReducedMotion(): boolean {
  const setting = useReducedMotion();
  useEffect(() => {
    reduced = setting;
  }, [setting]);
  return setting;
}

import { useCallback, useMemo } from 'react';
import {
  Easing,
  type SharedValue,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { reduceMotion } from '../../base/motion';

/** One choice's way: `progress` from the button to its place, which it overshoots, and `fade` of what it shows. */
export type ChoiceMotion = { progress: SharedValue<number>; fade: SharedValue<number> };

const OVERSHOOT = Easing.bezier(0.34, 1.56, 0.64, 1);
const QUICK_SETTLE = Easing.bezier(0.22, 1, 0.36, 1);

/** Between the starts of two choices. */
const STAGGER_MS = 40;

/** The values that move the menu, and how they run when it opens and closes. */
export function useMenuMotion() {
  const first = useChoiceMotion();
  const second = useChoiceMotion();
  const third = useChoiceMotion();
  /** Turns the button's icon and dims the screen. */
  const turn = useSharedValue(0);
  /** How far the button gives under the finger. */
  const dip = useSharedValue(0);

  const run = useCallback(
    (open: boolean) => {
      const end = open ? 1 : 0;
      const still = reduceMotion();
      turn.value = still ? end : withTiming(end, { duration: 250, easing: Easing.inOut(Easing.ease) });
      for (const [i, { progress, fade }] of [first, second, third].entries()) {
        if (still) {
          progress.value = end;
          fade.value = end;
        } else if (open) {
          const delay = STAGGER_MS * i;
          progress.value = withDelay(delay, withTiming(1, { duration: 350, easing: OVERSHOOT }));
          fade.value = withDelay(delay + 120, withTiming(1, { duration: 180 }));
        } else {
          progress.value = withTiming(0, { duration: 250, easing: QUICK_SETTLE });
          fade.value = withTiming(0, { duration: 120 });
        }
      }
      if (open && !still) {
        dip.value = withSequence(
          withTiming(3, { duration: 140, easing: QUICK_SETTLE }),
          withTiming(0, { duration: 560, easing: QUICK_SETTLE }),
        );
      }
    },
    [first, second, third, turn, dip],
  );
  return { choices: [first, second, third], turn, dip, run };
}

function useChoiceMotion(): ChoiceMotion {
  const progress = useSharedValue(0);
  const fade = useSharedValue(0);
  return useMemo(() => ({ progress, fade }), [progress, fade]);
}

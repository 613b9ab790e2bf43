import { useEffect, useRef, useState } from 'react';
import {
  runOnJS,
  type SharedValue,
  useReducedMotion,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { hapticSelect } from '@/platform/haptics';
import { duration } from '@/ui';
import { motion } from '@/ui/base/motion';
import { type BalanceView, nextKey, shownKeyFor } from './balance-views';

type ViewSwitchInput = {
  views: readonly BalanceView[];
  /** Where to begin; of no meaning once a view has been shown. */
  initialKey: string | null;
  booting: boolean;
  /** Of a view's name, as measured. */
  widthOf: (key: string) => number | undefined;
  onChange: (key: string) => void;
};

/** The width of a name that has not been measured: its own. */
export const NATURAL = -1;

const CLOSE = { duration: 260, dampingRatio: 1 };
const OPEN = { duration: 360, dampingRatio: 0.9 };

/**
 * Which balance shows. Switching closes its name, puts the next one in its place and opens that; further taps in the
 * meantime move on, and only the last one counts.
 */
export function useViewSwitch({ views, initialKey, booting, widthOf, onChange }: ViewSwitchInput) {
  const reduced = useReducedMotion();
  const [selected, setSelected] = useState<string | null>(null);
  const [switching, setSwitching] = useState(false);
  const pending = useRef<string | null>(null);
  const labelWidth: SharedValue<number> = useSharedValue(NATURAL);
  const labelOpacity: SharedValue<number> = useSharedValue(1);

  const shownKey = booting ? null : shownKeyFor(views, selected ?? initialKey);
  if (!booting && shownKey !== selected) setSelected(shownKey);

  const shownWidth = shownKey === null ? undefined : widthOf(shownKey);
  useEffect(() => {
    if (!switching && shownWidth !== undefined) labelWidth.value = shownWidth;
  }, [switching, shownWidth, labelWidth]);

  const settle = () => setSwitching(false);
  const commit = () => {
    const next = pending.current;
    if (next === null) return;
    pending.current = null;
    setSelected(next);
    const width = widthOf(next);
    if (reduced || width === undefined) {
      labelWidth.value = width ?? NATURAL;
      labelOpacity.value = withTiming(1, motion.fade(duration.fast), whenFinished(settle));
    } else {
      labelWidth.value = withSpring(width, OPEN, whenFinished(settle));
      labelOpacity.value = withTiming(1, motion.fade(duration.fast));
    }
  };

  return {
    view: views.find(({ key }) => key === shownKey) ?? null,
    labelWidth,
    labelOpacity,
    switchView(): void {
      if (shownKey === null) return;
      const next = nextKey(views, pending.current ?? shownKey);
      if (next === null) return;
      hapticSelect();
      setSwitching(true);
      pending.current = next;
      onChange(next);
      if (reduced) {
        labelOpacity.value = withTiming(0, motion.fade(duration.instant), whenFinished(commit));
        return;
      }
      labelOpacity.value = withTiming(0, motion.fade(duration.instant));
      if (labelWidth.value === NATURAL && shownWidth !== undefined) labelWidth.value = shownWidth;
      labelWidth.value = withSpring(0, CLOSE, whenFinished(commit));
    },
  };
}

/** Not when a newer animation of the same value cut this one short. */
function whenFinished(goOn: () => void) {
  return (finished?: boolean) => {
    'worklet';
    if (finished) runOnJS(goOn)();
  };
}

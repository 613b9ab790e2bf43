/*
 * Turns a sideways drag, a screen reader action or a key press into an amount in cents and hands
 * it to the parent through `onChange`. The amount lives with the parent: it comes back as `cents`,
 * and the slider at rest is drawn from that. During a drag the shared values take over, so that
 * the thumb follows the finger on the UI thread without waiting for a render. No drag counts until
 * the first layout has given the width.
 */
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { formatCents } from '@/money/money';
import { hapticSelect } from '@/platform/haptics';
import { colors, isAndroid, radius } from '@/ui';
import { clamp01 } from '@/ui/base/clamp01';

type AmountSliderProps = {
  cents: number;
  /** The amount at the end of the track. */
  maxCents: number;
  /** The most that can be chosen. */
  limitCents: number;
  disabled: boolean;
  label: string;
  currency?: string;
  onChange: (cents: number) => void;
};

/** Sets an amount by dragging, to the cent, with a tick at every whole dollar. */
export function AmountSlider({
  cents,
  maxCents,
  limitCents,
  disabled,
  label,
  currency,
  onChange,
}: AmountSliderProps) {
  const width = useSharedValue(0);
  const dragged = useSharedValue(0);
  const dragging = useSharedValue(false);
  const lastDollar = useSharedValue(0);
  const lastCents = useSharedValue(-1);
  const settled = maxCents > 0 ? clamp01(cents / maxCents) : 0;

  // With a width of 300, `maxCents` 5000 and `limitCents` 4000, x = 150 gives 2500. At x = 270 the
  // 4500 is cut to 4000, and `dragged` becomes 0.8, so the thumb stops at the limit though the
  // finger goes on.
  const move = (x: number) => {
    'worklet';
    if (width.value <= 0 || maxCents <= 0) return;
    const along = Math.min(Math.max(x, 0), width.value) / width.value;
    const next = Math.min(Math.round(along * maxCents), limitCents);
    dragged.value = next / maxCents;
    const dollar = Math.floor(next / 100);
    if (dollar !== lastDollar.value) {
      lastDollar.value = dollar;
      scheduleOnRN(hapticSelect);
    }
    // Several positions can round to the same cent; the parent hears of a new amount only.
    if (next !== lastCents.value) {
      lastCents.value = next;
      scheduleOnRN(onChange, next);
    }
  };
  const drag = Gesture.Pan()
    .enabled(!disabled && maxCents > 0)
    .activeOffsetX([-6, 6])
    .failOffsetY([-14, 14])
    .onStart(({ x }) => {
      // Both start from the current amount, and before `move`, so that a drag that begins on that
      // amount neither ticks nor calls `onChange`.
      lastDollar.value = Math.floor(cents / 100);
      lastCents.value = cents;
      dragging.value = true;
      move(x);
    })
    .onUpdate(({ x }) => move(x))
    .onFinalize(() => {
      // Runs after a cancelled gesture too, so the thumb always goes back to what the parent
      // holds.
      dragging.value = false;
    });

  const fill = useAnimatedStyle(() => ({
    width: (dragging.value ? dragged.value : settled) * width.value,
  }));
  // Keeps the whole thumb on the track: at a width of 300, a full share puts its centre at 300,
  // and `left` is cut from 288 to 276.
  const thumb = useAnimatedStyle(() => {
    const centre = (dragging.value ? dragged.value : settled) * width.value;
    const end = Math.max(0, width.value - THUMB);
    return { left: Math.min(Math.max(centre - THUMB / 2, 0), end) };
  });

  // `disabled` is checked here because the accessibility actions stay registered on a disabled
  // slider.
  const step = (by: number) => {
    if (!disabled) onChange(Math.min(Math.max(cents + by, 0), limitCents));
  };

  return (
    // In a browser the sheet still scrolls from under the slider.
    <GestureDetector gesture={drag} touchAction="pan-y">
      <View
        accessible
        accessibilityRole="adjustable"
        aria-label={label}
        aria-valuetext={formatCents(cents, currency)}
        aria-disabled={disabled}
        accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
        onAccessibilityAction={({ nativeEvent }) => step(nativeEvent.actionName === 'increment' ? 100 : -100)}
        {...browserSteps(step, { cents, maxCents, disabled })}
        onLayout={({ nativeEvent }) => {
          width.value = nativeEvent.layout.width;
        }}
        style={[styles.slider, disabled && { opacity: 0.4 }]}
      >
        <View style={styles.track}>
          <Animated.View style={[styles.fill, fill]} />
        </View>
        <Animated.View style={[styles.thumb, thumb]} />
      </View>
    </GestureDetector>
  );
}

const STEP_KEYS: Readonly<Record<string, number>> = {
  ArrowRight: 100,
  ArrowUp: 100,
  ArrowLeft: -100,
  ArrowDown: -100,
  PageUp: 1000,
  PageDown: -1000,
};

/** Browsers know no steps for screen readers: there the keyboard moves a slider. */
function browserSteps(
  step: (by: number) => void,
  { cents, maxCents, disabled }: { cents: number; maxCents: number; disabled: boolean },
) {
  if (isAndroid) return null;
  return {
    tabIndex: disabled ? (-1 as const) : (0 as const),
    'aria-valuenow': cents / 100,
    'aria-valuemin': 0,
    'aria-valuemax': maxCents / 100,
    onKeyDown(event: { key: string; preventDefault: () => void }) {
      const by = STEP_KEYS[event.key];
      if (by === undefined) return;
      // Keeps arrows and page keys from scrolling the page as well; keys without a step, such as
      // Tab, have returned before this.
      event.preventDefault();
      step(by);
    },
  };
}

const THUMB = 24;
const TRACK = 6;
const HEIGHT = 36;

const styles = StyleSheet.create({
  slider: { height: HEIGHT, justifyContent: 'center' },
  track: { height: TRACK, borderRadius: radius.full, backgroundColor: colors.sunk, overflow: 'hidden' },
  fill: { height: TRACK, backgroundColor: colors.accent },
  thumb: {
    position: 'absolute',
    top: (HEIGHT - THUMB) / 2,
    width: THUMB,
    height: THUMB,
    borderRadius: radius.full,
    borderWidth: 1,
    borderColor: colors.borderStrong,
    backgroundColor: colors.card,
    pointerEvents: 'none',
  },
});

import { useMemo } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  Easing,
  ReduceMotion,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { hapticToggle } from '@/platform/haptics';
import { colors, control, iconSize, radius, space, Text } from '@/ui';
import { browserCommit, useCommit } from '@/ui/controls/slide';
import { Icon, type IconName } from '@/ui/icons/icon';
import { drainMs, HOLD_MS, holdMs, INK_AT, ticksCrossed } from './hold-commit-model';

type HoldCommitProps = {
  label: string;
  /** Shows once the step is `done`. */
  doneLabel: string;
  icon: IconName;
  /** Once per hold. */
  onCommit: () => void;
  /** The step runs; when it ends and the screen stays, the control empties. */
  loading?: boolean;
  /** The step went through, and the screen is about to show it. */
  done?: boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** Asks for a press of a second before a step that can't simply be taken back. */
export function HoldCommit({
  label,
  doneLabel,
  icon,
  onCommit,
  loading = false,
  done: isDone = false,
  disabled = false,
  style,
}: HoldCommitProps) {
  const blocked = disabled || loading;
  const progress = useSharedValue(0);
  const width = useSharedValue(0);
  const holding = useSharedValue(false);
  /** Set on the UI thread as soon as the control is full, so that nothing commits twice. */
  const done = useSharedValue(false);
  const { committed, commit } = useCommit({
    onCommit,
    loading,
    onReset: () => {
      done.value = false;
      progress.value = withTiming(0, { duration: drainMs(1), easing: Easing.linear });
    },
  });

  const { press, commitAtOnce } = useMemo(() => {
    const press = Gesture.LongPress()
      .enabled(!blocked)
      // It never ends by itself: the fill decides when it is enough.
      .minDuration(10 * HOLD_MS)
      .maxDistance(space[4])
      .shouldCancelWhenOutside(true)
      .onBegin(() => {
        if (done.value) return;
        holding.value = true;
        cancelAnimation(progress);
        // The second is what protects from a slip: it runs also for those who want less movement.
        const timing = {
          duration: holdMs(progress.value),
          easing: Easing.linear,
          reduceMotion: ReduceMotion.Never,
        };
        progress.value = withTiming(1, timing, (finished) => {
          if (!finished || done.value) return;
          done.value = true;
          scheduleOnRN(commit);
        });
      })
      .onFinalize(() => {
        if (!holding.value) return;
        holding.value = false;
        if (done.value) return;
        cancelAnimation(progress);
        progress.value = withTiming(0, { duration: drainMs(progress.value), easing: Easing.linear });
      });
    const commitAtOnce = () => {
      if (blocked || done.value) return;
      done.value = true;
      cancelAnimation(progress);
      progress.value = 1;
      commit();
    };
    return { press, commitAtOnce };
  }, [blocked, progress, holding, done, commit]);

  useAnimatedReaction(
    () => progress.value,
    (now, before) => {
      if (before === null || !holding.value || now >= 1) return;
      if (ticksCrossed(before, now) > 0) scheduleOnRN(hapticToggle);
    },
  );

  const fillStyle = useAnimatedStyle(() => ({
    opacity: width.value > 0 ? 1 : 0,
    transform: [{ translateX: (progress.value - 1) * width.value }],
  }));
  const darkStyle = useAnimatedStyle(() => ({ opacity: progress.value < INK_AT ? 1 : 0 }));
  const lightStyle = useAnimatedStyle(() => ({ opacity: progress.value < INK_AT ? 0 : 1 }));

  const text = isDone ? doneLabel : label;
  const content = (ink: string) => (
    <>
      {loading ? (
        <ActivityIndicator size="small" color={ink} />
      ) : (
        <Icon name={committed ? 'checkmark' : icon} size={iconSize.md} color={ink} />
      )}
      <Text variant="bodyStrong" color={ink} numberOfLines={1} adjustsFontSizeToFit style={{ flexShrink: 1 }}>
        {text}
      </Text>
    </>
  );

  return (
    // A second of pressing would otherwise mark text, or open the browser's menu.
    <GestureDetector gesture={press} userSelect="none" enableContextMenu={false} touchAction="pan-y">
      <View
        accessible
        accessibilityRole="button"
        aria-label={text}
        accessibilityHint="Double-tap to confirm, or press and hold"
        aria-disabled={blocked}
        aria-busy={loading}
        accessibilityActions={[{ name: 'activate' }, { name: 'confirm', label }]}
        onAccessibilityAction={commitAtOnce}
        {...browserCommit(commitAtOnce)}
        onLayout={({ nativeEvent }) => {
          width.value = nativeEvent.layout.width;
        }}
        style={[styles.track, disabled && { opacity: 0.4 }, style]}
      >
        <Animated.View style={[StyleSheet.absoluteFill, styles.fill, fillStyle]} />
        <Animated.View aria-hidden style={[styles.content, darkStyle]}>
          {content(colors.text)}
        </Animated.View>
        <Animated.View aria-hidden style={[styles.content, lightStyle]}>
          {content(colors.onInk)}
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  track: {
    height: control.button,
    borderRadius: radius.full,
    backgroundColor: colors.sunk,
    overflow: 'hidden',
  },
  fill: { backgroundColor: colors.text },
  content: {
    position: 'absolute',
    inset: 0,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space[2],
    paddingHorizontal: space[4],
    pointerEvents: 'none',
  },
});

import { useMemo, useState } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { clamp01 } from '../../base/clamp01';
import { MAX_FONT_SCALE_TIGHT } from '../../base/font-scale';
import { reduceMotion } from '../../base/motion';
import { colors, control, iconSize, radius, space, spring } from '../../base/tokens';
import { Icon } from '../../icons/icon';
import { Text } from '../../text/text';
import { browserCommit } from './browser-commit';
import { useCommit } from './use-commit';

/** The part of its way that the handle must have gone when it is let go. */
const COMMIT_AT = 0.9;
const HANDLE = control.button;

type SlideCommitProps = {
  /** Names the step and its amount. */
  label: string;
  /** Once per slide. */
  onCommit: () => void;
  disabled?: boolean;
  /** The caller's work is under way; when it ends and the screen stays, the handle goes back. */
  loading?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** Asks for a slide, not a tap, before money moves. */
export function SlideCommit({ label, onCommit, disabled = false, loading = false, style }: SlideCommitProps) {
  const inactive = disabled || loading;
  const [still] = useState(reduceMotion);
  const track = useSharedValue(0);
  const position = useSharedValue(0);
  /** Where a drag began: the handle's position, and the finger's on the screen. */
  const start = useSharedValue(0);
  const touched = useSharedValue(0);
  /** Set on the UI thread as soon as a slide is enough, so that nothing commits twice. */
  const done = useSharedValue(false);
  const { committed, commit } = useCommit({
    onCommit,
    loading,
    onReset: () => {
      done.value = false;
      position.value = still ? 0 : withSpring(0, spring);
    },
  });

  const drag = useMemo(() => {
    return Gesture.Pan()
      .enabled(!inactive)
      .activeOffsetX([-4, 4])
      .failOffsetY([-16, 16])
      .hitSlop({ top: space[1], bottom: space[1], right: space[5] })
      .onBegin(({ absoluteX }) => {
        touched.value = absoluteX;
      })
      .onStart(() => {
        if (done.value) return;
        cancelAnimation(position);
        start.value = position.value;
      })
      .onUpdate(({ absoluteX }) => {
        if (done.value) return;
        // The gesture's own travel leaves out the part before it was sure, which is a lot in a quick slide.
        const travelled = start.value + absoluteX - touched.value;
        position.value = Math.min(track.value, Math.max(0, travelled));
      })
      .onEnd((_event, success) => {
        if (done.value) return;
        const enough = success && track.value > 0 && position.value >= COMMIT_AT * track.value;
        const end = enough ? track.value : 0;
        position.value = still ? end : withSpring(end, spring);
        if (!enough) return;
        done.value = true;
        scheduleOnRN(commit);
      });
  }, [inactive, still, track, position, start, touched, done, commit]);

  const commitAtOnce = () => {
    if (inactive || done.value) return;
    done.value = true;
    position.value = track.value;
    commit();
  };

  const handleStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: Math.min(track.value, Math.max(0, position.value)) }],
  }));
  const labelStyle = useAnimatedStyle(() => ({
    opacity: track.value > 0 ? clamp01(1 - position.value / (0.4 * track.value)) : 1,
  }));

  return (
    <View style={[{ marginTop: space[6] }, style]}>
      <View
        accessible
        accessibilityRole="button"
        aria-label={label}
        accessibilityHint="Double-tap to confirm, or slide the handle all the way across"
        aria-disabled={inactive}
        aria-busy={loading}
        accessibilityActions={[{ name: 'activate' }, { name: 'confirm', label }]}
        onAccessibilityAction={commitAtOnce}
        {...browserCommit(commitAtOnce)}
        onLayout={({ nativeEvent }) => {
          track.value = Math.max(0, nativeEvent.layout.width - HANDLE);
        }}
        style={[styles.track, disabled && { opacity: 0.4 }]}
      >
        <Animated.View style={[styles.label, labelStyle]}>
          {/* An amount that is cut off would be another amount. */}
          <Text
            variant="bodyStrong"
            color={colors.textMuted}
            numberOfLines={1}
            maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
            adjustsFontSizeToFit
            minimumFontScale={0.6}
          >
            {label}
          </Text>
        </Animated.View>
        {/* In a browser the page still scrolls from under the handle. */}
        <GestureDetector gesture={drag} touchAction="pan-y">
          <Animated.View aria-hidden style={[styles.handle, handleStyle]}>
            {loading ? (
              <ActivityIndicator color={colors.onInk} />
            ) : (
              <Icon
                name={committed ? 'checkmark' : 'arrow-forward'}
                size={iconSize.lg}
                color={colors.onInk}
              />
            )}
          </Animated.View>
        </GestureDetector>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  track: {
    height: HANDLE,
    borderRadius: radius.full,
    backgroundColor: colors.sunk,
    overflow: 'hidden',
  },
  label: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: HANDLE,
    right: space[4],
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  handle: {
    width: HANDLE,
    height: HANDLE,
    borderRadius: radius.full,
    backgroundColor: colors.text,
    alignItems: 'center',
    justifyContent: 'center',
  },
});

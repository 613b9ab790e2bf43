/*
 * Draws a pill button that shrinks slightly while pressed and fades between its label and a
 * spinner. The crossfade is keyed by its text, so the empty text during loading is what starts the
 * change. The first content appears without a fade.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated, {
  LayoutAnimationConfig,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { duration, motion } from '@/ui/base/motion';
import { alpha } from '@/ui/base/palette';
import { Press } from '@/ui/controls/press';
import { Glyph24 } from './drawing';
import { Crossfade } from './moving';
import { T } from './text';
import { ARROW, INK, WHITE } from './tokens';

type CtaProps = {
  label: string;
  onPress: () => void;
  /** An arrow after the label. */
  arrow?: boolean;
  disabled?: boolean;
  /**
   * Loading blocks presses like `disabled` does, but the pill keeps its full opacity and isn't
   * announced as disabled; it is passed on as busy instead.
   */
  loading?: boolean;
};

/** The main button of the stories and the first-run screens. */
export function Cta({ label, onPress, arrow = true, disabled = false, loading = false }: CtaProps) {
  const scale = useSharedValue(1);
  // The scale lives in a shared value, so a press animates without rendering the button again.
  const scaled = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  // Returns a handler, so calling `scaleTo(0.98)` during render only prepares the animation; the
  // press starts it.
  const scaleTo = (size: number) => () => {
    scale.value = withTiming(size, motion.timing(duration.instant));
  };
  return (
    <Animated.View style={scaled}>
      <Press
        label={label}
        busy={loading}
        disabled={disabled || loading}
        aria-disabled={disabled}
        onPress={onPress}
        onPressIn={scaleTo(0.98)}
        onPressOut={scaleTo(1)}
        style={[styles.pill, disabled && { opacity: 0.4 }]}
      >
        <LayoutAnimationConfig skipEntering>
          <Crossfade text={loading ? '' : label}>
            {loading ? (
              <ActivityIndicator color={WHITE} />
            ) : (
              <View style={styles.content}>
                <T size={16} line={21} weight="600" color={WHITE} grows style={styles.label}>
                  {label}
                </T>
                {arrow && <Glyph24 d={ARROW} size={18} color={WHITE} stroke={2.2} />}
              </View>
            )}
          </Crossfade>
        </LayoutAnimationConfig>
      </Press>
    </Animated.View>
  );
}

/**
 * The height is a minimum, so the pill can grow with a label of two lines or a larger font
 * setting.
 */
const styles = StyleSheet.create({
  pill: {
    minHeight: 56,
    paddingVertical: 6,
    paddingHorizontal: 20,
    borderRadius: 999,
    justifyContent: 'center',
    backgroundColor: INK,
    boxShadow: `0 8px 12px ${alpha(INK, 0.2)}`,
  },
  // On a narrow phone a long label takes two lines.
  label: { flexShrink: 1, textAlign: 'center' },
  content: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
});

/*
 * Lays out the bar over a set-up screen: a way back, progress segments, a short label or other
 * content, and a cross when the flow offers `close`. Progress comes in as a shared value, and each
 * segment derives its own fill from it in an animated style, so a moving step needs no new React
 * render. Without `position` the middle is blank but still takes up the free width.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hapticSelect } from '@/platform/haptics';
import { control, space } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { FLOW_STEPS, segmentFill, useFlow } from '../flow';
import { BACK, EDGE, FAINT, Glyph24, INK, T, TRACK, WHITE } from '../story-kit';
import { SIDE } from './tokens';

type SetupTopBarProps = {
  onBack?: () => void;
  /** The current step, fractional between two. */
  position?: SharedValue<number>;
  /** "1/4" */
  label?: string;
  /** In place of the label. */
  right?: ReactNode;
  /**
   * How many segments are drawn; it has no effect without `position`.
   */
  steps?: number;
};

/** Back, the steps so far, and out of a replay. */
export function SetupTopBar({ onBack, position, label, right, steps = FLOW_STEPS }: SetupTopBarProps) {
  const { top } = useSafeAreaInsets();
  const { close } = useFlow();
  // Without `onBack` a blank as wide as `control.target` stands at the left, so the segments don't
  // run up to the side margin.
  return (
    <View style={[styles.bar, { marginTop: top + space[2] }]}>
      {onBack ? <BackCircle onPress={onBack} /> : <View style={{ width: control.target }} />}
      <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.segments}>
        {position &&
          Array.from({ length: steps }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a segment is its place
            <Segment key={index} index={index} position={position} />
          ))}
      </View>
      {right ?? (
        <View style={styles.label}>
          {label !== undefined && (
            <T size={13} line={18} weight="600" color={FAINT}>
              {label}
            </T>
          )}
        </View>
      )}
      {close && (
        <Press label="Close" reach={6} onPress={close}>
          <Icon name="close" size={22} color={INK} />
        </Press>
      )}
    </View>
  );
}

function Segment({ index, position }: { index: number; position: SharedValue<number> }) {
  // A fill of 0 becomes 0.0001, which is too thin to see but keeps the transform invertible. The
  // bar grows from its left end because `fill` sets `transformOrigin`; by default it would grow
  // from the middle.
  const fill = useAnimatedStyle(() => ({
    transform: [{ scaleX: Math.max(0.0001, segmentFill(position.value, index)) }],
  }));
  return (
    <View style={styles.track}>
      <Animated.View style={[styles.fill, fill]} />
    </View>
  );
}

type BackCircleProps = { onPress: () => void; label?: string };

export function BackCircle({ onPress, label = 'Back' }: BackCircleProps) {
  return (
    <Press
      label={label}
      reach={4}
      onPress={() => {
        // The haptic comes first, so it goes with the tap even if `onPress` leaves the screen.
        hapticSelect();
        onPress();
      }}
      style={styles.circle}
      pressedStyle={{ transform: [{ scale: 0.98 }] }}
    >
      <Glyph24 d={BACK} size={20} color={INK} />
    </Press>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', gap: 14, height: 44, marginHorizontal: SIDE },
  segments: { flex: 1, flexDirection: 'row', gap: 6 },
  track: { flex: 1, height: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: TRACK },
  fill: { height: 4, borderRadius: 2, backgroundColor: INK, transformOrigin: 'left' },
  label: { width: 28, alignItems: 'flex-end' },
  circle: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: EDGE,
    backgroundColor: WHITE,
  },
});

/*
 * Draws the bar at the top of the flow's screens: a back button, the progress through the steps
 * and, at the right, a close button or whatever the screen puts there. The hook returns a shared
 * position that fits the bar's prop of that name. Every segment reads this one value and works out
 * its own width from it, so the bar can move without React rendering each frame.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hapticSelect } from '@/platform/haptics';
import { control, space } from '@/ui';
import { duration, motion, reduceMotion } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { FLOW_STEPS, segmentFill, useFlow } from '../flow';
import { CANVAS_PAD, EMPTY_TRACK, INK, MARIGOLD } from './tokens';

/** A step's position that moves there when the screen shows and when the step changes. */
export function useStepPosition(step: number): SharedValue<number> {
  // Kept from the first render. The position starts one step back, so a screen at step 2 fills the
  // bar from 1 to 2 as it appears; with reduced motion it starts at the step itself.
  const [start] = useState(() => (reduceMotion() ? step : step - 1));
  const position = useSharedValue(start);
  useEffect(() => {
    // Also runs when the screen is first shown, which is what plays the move from the step before.
    // A later change goes on from wherever the position is at that time.
    position.value = withTiming(step, motion.timing(duration.slow + 180));
  }, [step, position]);
  return position;
}

type FlowProgressProps = { position: SharedValue<number>; style?: StyleProp<ViewStyle> };

/**
 * The row is hidden from screen readers as a whole, so the progress is told by sight alone.
 */
function FlowProgress({ position, style }: FlowProgressProps) {
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[{ flex: 1, flexDirection: 'row', gap: 6 }, style]}
    >
      {Array.from({ length: FLOW_STEPS }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a segment is its place
        <Segment key={index} index={index} position={position} />
      ))}
    </View>
  );
}

function Segment({ index, position }: { index: number; position: SharedValue<number> }) {
  // The result of segmentFill is used as a fraction of the segment: 0.5 fills half of its track.
  const fill = useAnimatedStyle(() => ({ width: `${segmentFill(position.value, index) * 100}%` }));
  return (
    <View style={styles.track}>
      <Animated.View style={[styles.fill, fill]} />
    </View>
  );
}

type FlowTopBarProps = {
  onBack?: () => void;
  backLabel?: string;
  position?: SharedValue<number>;
  /** Gives way to "Close" in a replay. */
  right?: ReactNode;
  /** For the back button and the steps. */
  chromeStyle?: StyleProp<ViewStyle>;
};

export function FlowTopBar({ onBack, backLabel = 'Back', position, right, chromeStyle }: FlowTopBarProps) {
  const { top } = useSafeAreaInsets();
  const { close } = useFlow();
  // With box-none these views take no touches themselves, only their children do, so the bar
  // doesn't cover what lies beneath it. The slot for the back button keeps its width when there is
  // no button, so the steps begin at the same place on every screen. The chrome style leaves the
  // right side alone: a screen that fades the chrome still shows its close button.
  return (
    <View pointerEvents="box-none" style={[styles.bar, { marginTop: top + space[2] }]}>
      <Animated.View pointerEvents="box-none" style={[styles.chrome, chromeStyle]}>
        <View pointerEvents="box-none" style={{ width: control.target }}>
          {onBack && <BarButton label={backLabel} icon="chevron-back" size={22} onPress={onBack} />}
        </View>
        {position && <FlowProgress position={position} />}
      </Animated.View>
      <View style={styles.right}>
        {close ? <BarButton label="Close" icon="close" size={24} onPress={close} /> : right}
      </View>
    </View>
  );
}

type BarButtonProps = { label: string; icon: IconName; size: number; onPress: () => void };

function BarButton({ label, icon, size, onPress }: BarButtonProps) {
  return (
    <Press
      label={label}
      reach={6}
      onPress={() => {
        hapticSelect();
        onPress();
      }}
      style={styles.button}
      pressedStyle={{ opacity: 0.5 }}
    >
      <Icon name={icon} size={size} color={INK} />
    </Press>
  );
}

const styles = StyleSheet.create({
  track: { flex: 1, height: 3, borderRadius: 2, overflow: 'hidden', backgroundColor: EMPTY_TRACK },
  fill: { height: 3, borderRadius: 2, backgroundColor: MARIGOLD },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[3],
    height: control.target,
    marginHorizontal: CANVAS_PAD - 10,
  },
  chrome: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: space[3] },
  right: { minWidth: space[3], alignItems: 'flex-end' },
  button: { width: control.target, height: control.target, alignItems: 'center', justifyContent: 'center' },
});

/*
 * Shows a round disc with a house on it while a refresh runs, and nothing otherwise. One shared
 * value between -1 and 1 drives both the shift and the tilt, so they stay in step.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { motion, reduceMotion } from '../base/motion';
import { colors, elevation, iconSize, radius } from '../base/tokens';
import { Icon } from '../icons/icon';

/** How far the house goes to each side, in pixels and in degrees. */
const SWING = 7;
const TILT = 9;

const STEP = motion.timing(motion.fast * 1.6);

/** A house that swings while the House tab loads anew. It stands over the page's scroll view. */
export function HouseRefreshIndicator({ refreshing, top = 22 }: { refreshing: boolean; top?: number }) {
  const swing = useSharedValue(0);
  useEffect(() => {
    // With reduced motion the house still appears, but stands still.
    if (!refreshing || reduceMotion()) return;
    // One round goes from 0 to 1, to -1 and back to 0, so the next starts without a jump; the
    // outer -1 repeats it without end.
    swing.value = withRepeat(
      withSequence(withTiming(1, STEP), withTiming(-1, STEP), withTiming(0, STEP)),
      -1,
    );
    // An endless repeat has to be cancelled, and the reset lets the next refresh start upright.
    return () => {
      cancelAnimation(swing);
      swing.value = 0;
    };
  }, [refreshing, swing]);
  const pose = useAnimatedStyle(() => ({
    transform: [{ translateX: swing.value * SWING }, { rotate: `${swing.value * TILT}deg` }],
  }));

  // Has to come after the hooks, which must run in the same order on every render.
  if (!refreshing) return null;
  return (
    <View
      style={{ position: 'absolute', top, left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' }}
    >
      <Animated.View
        style={[
          {
            width: 34,
            height: 34,
            borderRadius: radius.full,
            backgroundColor: colors.card,
            alignItems: 'center',
            justifyContent: 'center',
            transformOrigin: 'bottom center',
          },
          elevation.float,
          pose,
        ]}
      >
        <Icon name="home" size={iconSize.md} color={colors.accent} />
      </Animated.View>
    </View>
  );
}

import { useEffect } from 'react';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { motion, reduceMotion } from '../base/motion';
import { colors, duration, iconSize, space } from '../base/tokens';
import { Icon } from '../icons/icon';

/** A row's chevron: it points on while the row is closed and down while it is open. */
export function TurningChevron({ open }: { open: boolean }) {
  const turn = useSharedValue(open ? 1 : 0);
  useEffect(() => {
    const end = open ? 1 : 0;
    turn.value = reduceMotion() ? end : withTiming(end, motion.timing(duration.fast));
  }, [open, turn]);
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${turn.value * 90}deg` }] }));

  return (
    <Animated.View style={[{ marginLeft: -space[1] }, turned]}>
      <Icon name="chevron-forward" size={iconSize.sm} color={colors.textFaint} />
    </Animated.View>
  );
}

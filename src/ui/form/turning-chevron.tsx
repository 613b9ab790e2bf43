import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { colors, duration, iconSize, space } from '../base/tokens';
import { useOnOff } from '../base/use-on-off';
import { Icon } from '../icons/icon';

/** A row's chevron: it points on while the row is closed and down while it is open. */
export function TurningChevron({ open }: { open: boolean }) {
  const turn = useOnOff(open, duration.fast);
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${turn.value * 90}deg` }] }));

  return (
    <Animated.View style={[{ marginLeft: -space[1] }, turned]}>
      <Icon name="chevron-forward" size={iconSize.sm} color={colors.textFaint} />
    </Animated.View>
  );
}

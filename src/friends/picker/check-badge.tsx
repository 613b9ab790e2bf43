import { View } from 'react-native';
import Animated, { ZoomIn } from 'react-native-reanimated';
import { colors, iconSize, radius } from '@/ui';
import { duration, reduceMotion } from '@/ui/base/motion';
import { Icon } from '@/ui/icons/icon';

/** The round tick of a row that can be picked beside others. */
export const CheckBadge = ({ on }: { on: boolean }) => (
  <View
    aria-hidden
    style={{
      width: iconSize.lg,
      height: iconSize.lg,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.full,
      borderWidth: on ? 0 : 1,
      borderColor: colors.borderStrong,
      backgroundColor: on ? colors.text : 'transparent',
    }}
  >
    {on && (
      <Animated.View entering={reduceMotion() ? undefined : ZoomIn.duration(duration.fast)}>
        <Icon name="checkmark" size={iconSize.sm} color={colors.onInk} />
      </Animated.View>
    )}
  </View>
);

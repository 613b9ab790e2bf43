import { View } from 'react-native';
import { colors, iconSize, radius } from '@/ui';
import { FadeIn } from '@/ui/fade-in';
import { Icon } from '@/ui/icon';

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
      <FadeIn distance={0}>
        <Icon name="checkmark" size={iconSize.sm} color={colors.onInk} />
      </FadeIn>
    )}
  </View>
);

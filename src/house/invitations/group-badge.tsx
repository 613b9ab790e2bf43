import { View } from 'react-native';
import type { GroupRecord } from '@/core/records';
import { colors, control, iconSize, radius } from '@/ui';
import { Icon } from '@/ui/icons/icon';

/** Tells a house from a trip. */
export function GroupBadge({ type }: { type: GroupRecord['type'] }) {
  const trip = type === 'trip';
  return (
    <View
      style={{
        width: control.target,
        height: control.target,
        borderRadius: radius.sm,
        backgroundColor: trip ? colors.tripWash : colors.accentWash,
        alignItems: 'center',
        justifyContent: 'center',
      }}
    >
      <Icon
        name={trip ? 'airplane' : 'home'}
        size={iconSize.lg}
        color={trip ? colors.tripDeep : colors.accentInk}
      />
    </View>
  );
}

/*
 * Draws a rounded square with an icon on a washed ground: an airplane for a trip, a house for
 * whatever else `type` holds. `size` sets the square alone; the icon keeps its size, so a smaller
 * square leaves it less margin.
 */
import { View } from 'react-native';
import type { GroupRecord } from '@/core/records';
import { colors, control, iconSize, radius } from '@/ui';
import { Icon } from '@/ui/icons/icon';

/** Tells a house from a trip. */
export function GroupBadge({ type, size = control.target }: { type: GroupRecord['type']; size?: number }) {
  const trip = type === 'trip';
  return (
    <View
      style={{
        width: size,
        height: size,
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

import { View } from 'react-native';
import type { ActivityIcon } from '@/money/activity-item';
import { metaA11yLabel } from '@/money/row-text';
import { nameLines } from '../../base/font-scale';
import { colors, iconSize, space } from '../../base/tokens';
import { Icon } from '../../icons/icon';
import { Text } from '../../text/text';

type MetaProps = {
  icon: ActivityIcon;
  /** What the icon means, in words. */
  label: string;
  /** Where space is short, this one shrinks before the others. */
  givesWay?: boolean;
  children: string;
};

/** One fact about a compact row. */
export function Meta({ icon, label, givesWay = false, children }: MetaProps) {
  return (
    <View
      accessible
      role="group"
      aria-label={metaA11yLabel({ label, text: children })}
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: space[1],
        flexShrink: givesWay ? 1000 : 1,
      }}
    >
      <Icon name={icon} size={iconSize.sm} color={colors.textMuted} />
      <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines()} style={{ flexShrink: 1 }}>
        {children}
      </Text>
    </View>
  );
}

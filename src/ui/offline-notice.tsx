/*
 * Shows a tinted strip with an offline icon and a fixed message, plus a retry control when the
 * caller passes `onRetry`. It holds no state and doesn't check the connection, so the caller
 * decides when it appears.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Icon } from './icon';
import { RetryPress } from './retry-press';
import { Text } from './text';
import { colors, iconSize, radius, space } from './tokens';

/**
 * `unknown` as the return type lets a handler return a promise or nothing.
 */
type OfflineNoticeProps = { onRetry?: () => unknown; style?: StyleProp<ViewStyle> };

/** The strip above data that may be old, since loading it failed. */
export function OfflineNotice({ onRetry, style }: OfflineNoticeProps) {
  // The caller's style follows the strip's own and wins where both set a property.
  return (
    <View
      style={[
        {
          flexDirection: 'row',
          alignItems: 'center',
          gap: space[3],
          paddingVertical: space[3],
          paddingHorizontal: space[4],
          borderRadius: radius.md,
          backgroundColor: colors.negativeWash,
        },
        style,
      ]}
    >
      <Icon name="cloud-offline-outline" size={iconSize.md} color={colors.negative} />
      <Text variant="caption" style={{ flex: 1 }}>
        Couldn't reach Hovi. What you see here may be out of date.
      </Text>
      {onRetry && <RetryPress onRetry={onRetry} variant="captionMedium" reach={8} />}
    </View>
  );
}

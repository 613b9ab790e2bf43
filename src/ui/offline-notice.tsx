import { type StyleProp, View, type ViewStyle } from 'react-native';
import { MAX_FONT_SCALE } from './font-scale';
import { Icon } from './icon';
import { Press } from './press';
import { Text } from './text';
import { colors, iconSize, radius, space } from './tokens';

type OfflineNoticeProps = { onRetry?: () => void; style?: StyleProp<ViewStyle> };

/** The strip above data that may be old, since loading it failed. */
export function OfflineNotice({ onRetry, style }: OfflineNoticeProps) {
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
      {onRetry && (
        <Press label="Retry" onPress={onRetry} reach={8}>
          <Text variant="captionMedium" color={colors.negative} maxFontSizeMultiplier={MAX_FONT_SCALE}>
            Retry
          </Text>
        </Press>
      )}
    </View>
  );
}

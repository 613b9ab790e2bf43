import { type StyleProp, View, type ViewStyle } from 'react-native';
import { colors, iconSize, radius, space } from '../base/tokens';
import { RetryPress } from '../controls/retry-press';
import { Icon } from '../icons/icon';
import { Text } from '../text/text';

type OfflineNoticeProps = {
  /** What the loading has failed with, where the caller knows. */
  error?: unknown;
  onRetry?: () => unknown;
  style?: StyleProp<ViewStyle>;
};

/** The strip above data that may be old, since loading it failed. */
export function OfflineNotice({ error, onRetry, style }: OfflineNoticeProps) {
  // Only an answer has a code.
  const isAnswer = Boolean((error as { code?: unknown } | null | undefined)?.code);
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
        {isAnswer ? 'Hovi couldn’t load this.' : "Couldn't reach Hovi."} What you see here may be out of date.
      </Text>
      {onRetry && <RetryPress onRetry={onRetry} variant="captionMedium" reach={8} />}
    </View>
  );
}

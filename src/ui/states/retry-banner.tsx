/*
 * Lays out an icon, a message and an optional retry button in one tinted row. As a polite live
 * region it lets a screen reader finish speaking before it reads a changed message.
 */
import type { StyleProp, ViewStyle } from 'react-native';
import { Row } from '../base/row';
import { colors, control, iconSize, radius, space } from '../base/tokens';
import { RetryPress } from '../controls/retry-press';
import { Icon } from '../icons/icon';
import { Text } from '../text/text';

/**
 * Without `onRetry` the row has no button. `style` is applied last, so it overrides the banner's
 * own spacing and colours.
 */
type RetryBannerProps = { message: string; onRetry?: () => unknown; style?: StyleProp<ViewStyle> };

/** Says in place that something could not be loaded or saved. */
export function RetryBanner({ message, onRetry, style }: RetryBannerProps) {
  // The message takes the width left over, so a long one wraps and doesn't push the button out.
  return (
    <Row
      aria-live="polite"
      style={[
        {
          gap: space[3],
          paddingVertical: space[3],
          paddingHorizontal: space[4],
          borderRadius: radius.md,
          backgroundColor: colors.negativeWash,
        },
        style,
      ]}
    >
      <Icon name="alert-circle-outline" size={iconSize.md} color={colors.negative} />
      <Text variant="caption" style={{ flex: 1 }}>
        {message}
      </Text>
      {onRetry && (
        <RetryPress
          onRetry={onRetry}
          variant="bodyStrong"
          reach={12}
          style={{ minHeight: control.target, justifyContent: 'center' }}
        />
      )}
    </Row>
  );
}

/*
 * Puts a heading on the left of a line and, at most, one thing on the right: a link or a note. The
 * title may shrink, so a long one wraps before it pushes the right side out.
 */
import { View } from 'react-native';
import { colors, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Text } from '../text/text';

/**
 * When both `action` and `detail` are given, the link is shown and the note is dropped.
 */
type SectionTitleProps = {
  children: string;
  variant?: 'micro' | 'caption';
  /** A link at the right. */
  action?: { label: string; onPress: () => void };
  /** A note at the right, where there is no link. */
  detail?: string;
};

/** The small label above a group of rows. */
export function SectionTitle({ children, variant = 'micro', action, detail }: SectionTitleProps) {
  // The `caption` variant is the quieter one: a fainter colour and the `space[6]` step above it in
  // place of `space[7]`. The gap below is the same for both.
  const quiet = variant === 'caption';
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'baseline',
        justifyContent: 'space-between',
        gap: space[3],
        marginTop: quiet ? space[6] : space[7],
        marginBottom: space[2],
      }}
    >
      <Text
        variant={variant}
        color={quiet ? colors.textFaint : colors.textMuted}
        accessibilityRole="header"
        style={{ flexShrink: 1 }}
      >
        {children}
      </Text>
      {action ? (
        <Press label={action.label} onPress={action.onPress} reach={8}>
          <Text variant="caption" color={colors.textMuted}>
            {action.label}
          </Text>
        </Press>
      ) : (
        detail && (
          <Text variant="caption" color={colors.textMuted}>
            {detail}
          </Text>
        )
      )}
    </View>
  );
}

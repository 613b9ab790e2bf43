import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Card, colors, control, iconSize, Row, space, Text } from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { Icon, type IconName } from '@/ui/icons/icon';

type AttentionCardProps = { icon: IconName; title: string; children: ReactNode };

/** A card that waits for an answer. */
export function AttentionCard({ icon, title, children }: AttentionCardProps) {
  return (
    <Card pad="compact" style={{ borderColor: colors.accent, marginBottom: 0 }}>
      <Row style={{ gap: space[2], marginBottom: space[1] }}>
        <Icon name={icon} size={iconSize.sm} color={colors.accentInk} />
        <Text variant="micro" color={colors.accentInk} style={{ flexShrink: 1 }}>
          {title}
        </Text>
      </Row>
      {children}
    </Card>
  );
}

type AttentionLineProps = { text: string /** Absent where others have to act. */; action?: string };

export function AttentionLine({ text, action }: AttentionLineProps) {
  const actionBelow = useLargeLetters() && action !== undefined;
  return (
    <View
      style={[
        { gap: space[3], minHeight: control.target, paddingVertical: space[1] },
        !actionBelow && { flexDirection: 'row', alignItems: 'center' },
      ]}
    >
      <Text variant="caption" style={!actionBelow && { flex: 1 }}>
        {text}
      </Text>
      {action ? (
        <Row style={{ gap: space[1], alignSelf: actionBelow ? 'flex-end' : 'center' }}>
          <Text variant="captionMedium" color={colors.accentInk}>
            {action}
          </Text>
          <Icon name="arrow-forward" size={iconSize.sm} color={colors.accentInk} />
        </Row>
      ) : (
        <View style={{ opacity: 0.9 }}>
          <Icon name="hourglass-outline" size={iconSize.sm} color={colors.textMuted} />
        </View>
      )}
    </View>
  );
}

import { Icon } from '@/ui/icon';
import { Row } from '@/ui/row';
import { Text } from '@/ui/text';
import { colors, iconSize, space } from '@/ui/tokens';

/** Asks for what is still missing in the field above. */
export function FieldAsk({ text, onDark = false }: { text: string; onDark?: boolean }) {
  const ink = onDark ? colors.onNavy : colors.accentInk;
  return (
    <Row style={{ gap: space[2] }}>
      <Icon name="create-outline" size={iconSize.sm} color={ink} />
      <Text variant="caption" color={ink} style={{ flexShrink: 1 }}>
        {text}
      </Text>
    </Row>
  );
}

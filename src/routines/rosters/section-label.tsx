/*
 * Sets a text in small muted type with a gap beneath it.
 */
import { colors, space, Text } from '@/ui';

export function Label({ text }: { text: string }) {
  return (
    <Text variant="micro" color={colors.textMuted} style={{ marginBottom: space[2] }}>
      {text}
    </Text>
  );
}

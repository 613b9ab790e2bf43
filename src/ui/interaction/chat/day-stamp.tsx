import { Text } from '../../text';
import { colors, space } from '../../tokens';

/** The line between the messages of two days. */
export function DayStamp({ label, color = colors.textFaint }: { label: string; color?: string }) {
  return (
    <Text variant="caption" color={color} style={{ textAlign: 'center', marginVertical: space[3] }}>
      {label}
    </Text>
  );
}

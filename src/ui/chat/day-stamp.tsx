import { colors, space } from '../base/tokens';
import { Text } from '../text/text';

/** The line between the messages of two days. */
export function DayStamp({ label, color = colors.textFaint }: { label: string; color?: string }) {
  return (
    <Text variant="caption" color={color} style={{ textAlign: 'center', marginVertical: space[3] }}>
      {label}
    </Text>
  );
}

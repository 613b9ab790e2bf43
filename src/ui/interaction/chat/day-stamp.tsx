import { Text } from '../../text';
import { colors, space } from '../../tokens';

/** The line between the messages of two days. */
export function DayStamp({ label }: { label: string }) {
  return (
    <Text
      variant="caption"
      color={colors.textFaint}
      style={{ textAlign: 'center', marginVertical: space[3] }}
    >
      {label}
    </Text>
  );
}

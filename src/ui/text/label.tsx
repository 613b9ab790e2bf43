import { colors, space } from '../base/tokens';
import { Text } from './text';

/** The small grey words right above a field or card; as a `heading`, screen readers can jump to them. */
export const Label = ({ text, heading = false }: { text: string; heading?: boolean }) => (
  <Text
    variant="micro"
    color={colors.textMuted}
    accessibilityRole={heading ? 'header' : undefined}
    style={{ marginBottom: space[2] }}
  >
    {text}
  </Text>
);

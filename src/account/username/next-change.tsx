import { dateStr, prettyDate } from '@/money/dates';
import { colors, Text } from '@/ui';

/** From when a username that was changed lately may change again. */
export const NextChange = ({ date }: { date: Date }) => (
  <Text variant="caption" color={colors.textMuted}>
    Next change available {prettyDate(dateStr(date))}
  </Text>
);

import type { ViewStyle } from 'react-native';
import { colors, radius } from '@/ui';

/** How long a row that was just ticked keeps its place before it moves to the done ones. */
export const SETTLE_MS = 650;

/** The least height of a row. */
export const ROW_MIN = 48;

export const TICK_SIZE = 28;

/** The card that holds the rows. */
export const listCard: ViewStyle = {
  backgroundColor: colors.card,
  borderRadius: radius.md,
  borderWidth: 1,
  borderColor: colors.border,
  overflow: 'hidden',
};

import type { ViewStyle } from 'react-native';
import { colors, radius, space } from '@/ui';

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

/** What stands beside the tick: the whole row, which can be pressed. */
export const besideTick: ViewStyle = {
  minHeight: ROW_MIN,
  flexDirection: 'row',
  alignItems: 'center',
  gap: space[3],
  paddingVertical: space[2],
  paddingLeft: space[4] + TICK_SIZE + space[3],
  paddingRight: space[4],
  backgroundColor: colors.card,
  // The card would cut off a focus ring around the row.
  outlineOffset: -2,
};

/** The tick's place. It lies over the row and not within it: one control must not hold another. */
export const tickPlace: ViewStyle = {
  position: 'absolute',
  left: space[4],
  top: 0,
  bottom: 0,
  justifyContent: 'center',
  pointerEvents: 'box-none',
};

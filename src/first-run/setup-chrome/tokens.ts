/*
 * Holds the colours, measures and line drawings that set-up screens share, as constants, and one
 * function that builds the box of a field.
 */
import type { ViewStyle } from 'react-native';
import { palette } from '@/ui/base/palette';
import { TICK } from '../story-kit';

/** The ground of the light set-up screens. */
export const PAGE = palette.canvas;
/**
 * The edges are one dark tone at different opacities, so the ground behind them shows through.
 */
export const FIELD_EDGE = 'rgba(22,23,28,0.12)';
export const FIELD_EDGE_STRONG = 'rgba(22,23,28,0.24)';
export const CHIP_EDGE = 'rgba(22,23,28,0.14)';
export const NEGATIVE = palette.negative;
export const POSITIVE_INK = palette.positive;
/** The warm ground of tips and selected rows; `GOLD_INK` of the story kit stands on it. */
export const WASH = '#FEF6E7';
/**
 * The top bar takes this as its margin on both sides.
 */
export const SIDE = 20;
export const BELOW_BAR = 20;

/**
 * Only the edge colour varies; the width stays 1, so marking a field doesn't shift its content.
 * `fieldBox(FIELD_EDGE_STRONG)` raises the edge from 0.12 to 0.24 opacity. `minHeight` rather than
 * `height` lets the box grow past 52 when the letters in it are large.
 */
export const fieldBox = (borderColor: string = FIELD_EDGE): ViewStyle => ({
  flexDirection: 'row',
  alignItems: 'center',
  gap: 10,
  minHeight: 52,
  marginTop: 8,
  paddingHorizontal: 16,
  borderWidth: 1,
  borderColor,
  borderRadius: 12,
  backgroundColor: palette.surface,
});

/** Line drawings in a 24-unit box, for `Glyph24`. */
export const GLYPH = {
  camera:
    'M4 7H7L9 4H15L17 7H20A2 2 0 0 1 22 9V18A2 2 0 0 1 20 20H4A2 2 0 0 1 2 18V9A2 2 0 0 1 4 7ZM8.5 13A3.5 3.5 0 1 0 15.5 13A3.5 3.5 0 1 0 8.5 13',
  check: TICK,
  chevronDown: 'M6 9L12 15L18 9',
  pin: 'M12 22C12 22 19 14.5 19 9A7 7 0 1 0 5 9C5 14.5 12 22 12 22ZM9.5 9A2.5 2.5 0 1 0 14.5 9A2.5 2.5 0 1 0 9.5 9',
  search: 'M4 11A7 7 0 1 0 18 11A7 7 0 1 0 4 11M16 16L20 20',
  pencil: 'M4 20L8.5 19L19.5 8A2.1 2.1 0 0 0 16 4.5L5 15.5ZM14 6.5L17.5 10',
  plus: 'M12 5V19M5 12H19',
  minus: 'M5 12H19',
  person: 'M8 8A4 4 0 1 0 16 8A4 4 0 1 0 8 8M4 21A8 6.5 0 0 1 20 21',
  bulb: 'M9 18H15M10 21H14M9 18C9 15.5 6 14 6 9.5A6 6 0 0 1 18 9.5C18 14 15 15.5 15 18',
  clock: 'M3 12A9 9 0 1 0 21 12A9 9 0 1 0 3 12M12 7V12L15 14',
  share: 'M12 15V3M8 7L12 3L16 7M5 12V19A2 2 0 0 0 7 21H17A2 2 0 0 0 19 19V12',
  mail: 'M3 6H21V18H3ZM3 6.5L12 13L21 6.5',
  qr: 'M4 4H10V10H4ZM14 4H20V10H14ZM4 14H10V20H4ZM14.5 14.5H14.6M19.5 14.5H19.6M17 17H17.1M14.5 19.5H14.6M19.5 19.5H19.6',
} as const;

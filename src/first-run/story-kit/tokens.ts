import type { ViewStyle } from 'react-native';
import { formatMoney } from '@/money/money';
import { alpha, palette } from '@/ui/base/palette';

// Looks of the light stories. The dark canvas has tokens of the same names with other values: never mix them.

export const INK = palette.ink;
export const MUTED = palette.inkMuted;
export const FAINT = palette.inkFaint;
export const MARIGOLD = palette.saffron;
export const NAVY = palette.espresso;
export const SUNK = palette.sunk;
export const WHITE = palette.surface;
export const POSITIVE = palette.positive;
export const GOLD_INK = '#8A5A00';
export const EDGE = 'rgba(22,23,28,0.10)';
export const TRACK = 'rgba(22,23,28,0.12)';
export const HAIRLINE = 'rgba(22,23,24,0.06)';
export const DASH = 'rgba(22,23,24,0.16)';

/** The shadow of a raised card; stories with a card of their own change its strength. */
export const castShadow = (opacity: number, blur: number, down: number): ViewStyle => ({
  boxShadow: `0 ${down}px ${blur}px ${alpha('#000000', opacity)}`,
});
export const SHADOW = castShadow(0.16, 12, 8);

/** Paths in a 24-unit box. */
export const ARROW = 'M5 12H19M13 6L19 12L13 18';
export const BACK = 'M15 18L9 12L15 6';
export const TICK = 'M5 12L10 17L19 7';

/** Cents, whole or on their way to another figure, as money text. */
export const money = (cents: number) => formatMoney(Math.round(cents) / 100);

import { space } from '@/ui';
import { palette } from '@/ui/base/palette';

// Looks of the screens over the dark photo. The light story kit has tokens of the same names with other values.

export const INK = '#FFFFFF';
export const INK_SOFT = 'rgba(255,255,255,0.82)';
export const INK_QUIET = 'rgba(255,255,255,0.62)';
export const INK_FAINT = 'rgba(255,255,255,0.4)';
export const GLASS = 'rgba(255,255,255,0.08)';
export const GLASS_RAISED = 'rgba(255,255,255,0.14)';
export const GLASS_EDGE = 'rgba(255,255,255,0.16)';
export const GLASS_EDGE_STRONG = 'rgba(255,255,255,0.35)';
export const SMOKE = 'rgba(19,19,20,0.72)';
export const BUTTON_INK = '#111213';
export const MARIGOLD = palette.marigold;
export const NEGATIVE_ON_DARK = '#FF8A7A';
export const POSITIVE_ON_DARK = '#7FD9A4';
export const CANVAS_RADIUS = 12;
export const CARD_RADIUS = 20;
export const CANVAS_PAD = space[6];
export const CANVAS_BOTTOM = 28;

/** What is still empty of a step or a switch. */
export const EMPTY_TRACK = 'rgba(255,255,255,0.22)';

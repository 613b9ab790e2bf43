/** What the stories and the light first-run screens are drawn with. */
export { Cta } from './cta';
export { Dashed, Face, Glyph24, Scaled } from './drawing';
export { Appear, Check, Crossfade, Grow, useSwitchedOn } from './moving';
export { DINNER_PHOTO, FACE, type FaceKey, RECEIPT_PHOTO } from './pictures';
export { MoneyFigure, T } from './text';
export { Counted, useBeats, useCount, useStill } from './timing';
export * from './tokens';

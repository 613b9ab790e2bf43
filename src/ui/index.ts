/** What screens draw with. The rest of the kit (icons, motion, palette, the sheet tracker …) has modules of its own. */
export { MAX_FONT_SCALE, MAX_FONT_SCALE_TIGHT, TightText, useFontScaleCap } from './font-scale';
export { Money } from './money';
export { moneyText } from './money-text';
export { Text } from './text';
export {
  avatarSize,
  BOTTOM_INSET,
  bodyMedium,
  captionMedium,
  colors,
  control,
  discRipple,
  duration,
  easing,
  elevation,
  fonts,
  iconSize,
  isAndroid,
  labelMax,
  money,
  PAGE_PAD,
  pressedOpacity,
  RowValueContext,
  radius,
  ringWidth,
  rippleInk,
  rippleOnInk,
  rowCaption,
  rowRipple,
  space,
  spring,
  tabular,
  textVariants,
  type,
} from './tokens';

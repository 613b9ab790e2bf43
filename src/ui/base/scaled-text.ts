import { PixelRatio, type StyleProp, type TextStyle } from 'react-native';

/** How much larger than usual the user has set all text. */
export const textScale = (): number => PixelRatio.getFontScale();

/** Phones scale text by their font-size setting themselves; browsers get the scaled style from the twin. */
export function scaledText(style: StyleProp<TextStyle>, _cap: number): StyleProp<TextStyle> {
  return style;
}

import type { StyleProp, TextStyle } from 'react-native';

/** Phones scale text by their font-size setting themselves; browsers get the scaled style from the twin. */
export function scaledText(style: StyleProp<TextStyle>, _cap: number): StyleProp<TextStyle> {
  return style;
}

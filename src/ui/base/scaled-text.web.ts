import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';

/** Browsers show their font-size setting as the size of the root element, 16 unless the user changed it. */
const NORMAL_ROOT_SIZE = 16;
let fontScale: number | undefined;

export const textScale = (): number => {
  fontScale ??=
    Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / NORMAL_ROOT_SIZE || 1;
  return fontScale;
};

/** A text style that follows the browser's font-size setting up to the cap. */
export function scaledText(style: StyleProp<TextStyle>, cap: number): StyleProp<TextStyle> {
  const scale = Math.min(textScale(), cap);
  if (scale === 1) return style;
  const { fontSize, lineHeight } = StyleSheet.flatten(style) ?? {};
  return [
    style,
    fontSize !== undefined && { fontSize: fontSize * scale },
    lineHeight !== undefined && { lineHeight: lineHeight * scale },
  ];
}

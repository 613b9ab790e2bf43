import { fonts } from '../base/tokens';

type SvgFont = { fontFamily: string; fontWeight?: string };

/**
 * The typeface for text inside drawings. Each family is one file, and Android looks for another one when a bold
 * weight is named besides.
 */
export const svgFonts: Readonly<Record<keyof typeof fonts, SvgFont>> = {
  regular: { fontFamily: fonts.regular },
  medium: { fontFamily: fonts.medium },
  semibold: { fontFamily: fonts.semibold },
  bold: { fontFamily: fonts.bold },
};

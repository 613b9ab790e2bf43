import type * as phone from './svg-fonts';
import { fonts } from './tokens';

/** A browser's picture of a drawing lacks the page's typeface: without a fallback its text would have serifs. */
const withFallback = (family: string) => `${family}, sans-serif`;

export const svgFonts: typeof phone.svgFonts = {
  regular: withFallback(fonts.regular),
  medium: withFallback(fonts.medium),
  semibold: withFallback(fonts.semibold),
  bold: withFallback(fonts.bold),
};

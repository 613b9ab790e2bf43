import { fonts } from '../base/tokens';
import type * as phone from './svg-fonts';

/** A browser's picture of a drawing lacks the page's typeface: without a fallback its text would have serifs. */
const withFallback = (family: string, fontWeight: string) => ({
  fontFamily: `${family}, sans-serif`,
  fontWeight,
});

export const svgFonts: typeof phone.svgFonts = {
  regular: withFallback(fonts.regular, '400'),
  medium: withFallback(fonts.medium, '500'),
  semibold: withFallback(fonts.semibold, '600'),
  bold: withFallback(fonts.bold, '700'),
};

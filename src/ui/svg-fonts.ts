import { fonts } from './tokens';

/** The typeface for text inside drawings. */
export const svgFonts: Readonly<Record<keyof typeof fonts, string>> = fonts;

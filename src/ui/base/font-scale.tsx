import { createContext, type ReactNode, useContext } from 'react';
import { textScale } from './scaled-text';

/** The largest multiple of its size that the phone's font-size setting may give to a text. */
export const MAX_FONT_SCALE = 2;

/** The same inside tight areas and for the largest figures. */
export const MAX_FONT_SCALE_TIGHT = 1.2;

const LARGE = 1.3;

/** For names and words that have so many lines at most: large letters need three for what one held. */
export const nameLines = (lines = 1): number => (textScale() > LARGE ? 3 * lines : lines);

/**
 * For somebody's short name in a narrow place: what tells two of one first name apart stands at its end, and at that of
 * the username where two have the very same name.
 */
export const shortNameLines = (name: string): number =>
  nameLines(name.startsWith('@') ? 3 : name.includes(' ') ? 2 : 1);

const FontScaleCap = createContext(MAX_FONT_SCALE);

/** Holds the texts inside to the tight cap, so that a large font setting can't break a tile or a hero. */
export function TightText({ children }: { children: ReactNode }) {
  return <FontScaleCap value={MAX_FONT_SCALE_TIGHT}>{children}</FontScaleCap>;
}

/** Keeps the texts inside at their own size: for pictures, which are drawn to measure. */
export function FixedText({ children }: { children: ReactNode }) {
  return <FontScaleCap value={1}>{children}</FontScaleCap>;
}

export function useFontScaleCap(): number {
  return useContext(FontScaleCap);
}

/** Whether letters are so large here that beside a word there is no room for another. */
export function useLargeLetters(): boolean {
  return Math.min(textScale(), useFontScaleCap()) > LARGE;
}

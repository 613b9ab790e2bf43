import type { TwoTone } from './card-ink';

export type Span = { text: string; color: TwoTone; medium?: boolean };
export type Word = { word: string; color: TwoTone; medium: boolean };

/** Divides a line into segments; a line that is too long breaks at one of them. */
const SEPARATOR = '·';

export const tokensOf = (spans: readonly Span[]): Word[] =>
  spans.flatMap(({ text, color, medium = false }) =>
    text.split(/\s+/).flatMap((word) => (word ? [{ word, color, medium }] : [])),
  );

/** What stands between the separators. */
export function lineSegments(spans: readonly Span[]): Span[][] {
  const segments: Span[][] = [[]];
  for (const { word, ...look } of tokensOf(spans)) {
    if (word === SEPARATOR) segments.push([]);
    else segments.at(-1)?.push({ text: word, ...look });
  }
  return segments;
}

/** Some words of a line, and which of its words they begin at. */
type Stretch = { start: number; words: Word[] };

/** What a line that wraps keeps together: its segments, each with the separator behind it. */
export function piecesOf(words: readonly Word[]): Stretch[] {
  const pieces: Stretch[] = [{ start: 0, words: [] }];
  words.forEach((word, index) => {
    pieces.at(-1)?.words.push(word);
    if (word.word === SEPARATOR) pieces.push({ start: index + 1, words: [] });
  });
  return pieces;
}

/** The rows of a line that breaks at the given separator, which goes. */
export function rowsOf(words: readonly Word[], breakAt: number | null): Stretch[] {
  const separators = words.flatMap(({ word }, index) => (word === SEPARATOR ? [index] : []));
  const at = breakAt === null ? undefined : separators[breakAt];
  if (at === undefined) return [{ start: 0, words: [...words] }];
  return [
    { start: 0, words: words.slice(0, at) },
    { start: at + 1, words: words.slice(at + 1) },
  ];
}

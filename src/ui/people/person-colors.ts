import { hashOf } from '@/money/seeded-random';
import { palette } from '../base/palette';
import { colors } from '../base/tokens';

/** A face's fill and the colour of its letters or glyph. */
export type ColorPair = { bg: string; fg: string };

const NAME_PAIRS: readonly ColorPair[] = [
  { bg: colors.accent, fg: colors.onAccent },
  { bg: colors.accentWash, fg: colors.accentInk },
  { bg: colors.positiveWash, fg: colors.positive },
  { bg: colors.sunk, fg: colors.text },
];

const PERSON_PAIRS: readonly ColorPair[] = [
  { bg: palette.saffron, fg: palette.ink },
  { bg: palette.plum, fg: '#FFFFFF' },
  { bg: palette.forest, fg: '#FFFFFF' },
  { bg: palette.oat, fg: palette.ink },
];

/** The pair of a name, the same on every phone. */
export function avatarColor(name: string): ColorPair {
  return NAME_PAIRS[Math.abs(rollingHash(name, 31)) % 4]!;
}

/** The pair of a person's id, of which only the text after the last colon counts: "user:abc" is "abc". */
export function personColor(key: string): ColorPair {
  const id = key.slice(key.lastIndexOf(':') + 1);
  return PERSON_PAIRS[hashOf(id) % 4]!;
}

/** A signed 32-bit hash over the text's UTF-16 code units. */
export function rollingHash(text: string, factor: number): number {
  let hash = 0;
  for (let i = 0; i < text.length; i++) hash = (Math.imul(hash, factor) + text.charCodeAt(i)) | 0;
  return hash;
}

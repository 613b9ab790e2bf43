import { createContext } from 'react';
import { interpolateColor, type SharedValue } from 'react-native-reanimated';
import { colors } from '@/ui';

/** One colour, or its forms on a dark card and on a light one. */
export type TwoTone = string | readonly [onDark: string, onLight: string];

/** What a card hands to all that is drawn on it: 0 where the ink is light, 1 where it is dark, and the way between. */
export const CardInk = createContext<SharedValue<number> | null>(null);

export function inkAt(color: TwoTone, mix: number): string {
  'worklet';
  return typeof color === 'string' ? color : interpolateColor(mix, [0, 1], [color[0], color[1]]);
}

export const INK = {
  text: [colors.onNavy, colors.text],
  muted: ['rgba(255, 248, 236, 0.72)', 'rgba(22, 23, 24, 0.74)'],
  faint: [colors.textFaint, 'rgba(22, 23, 24, 0.5)'],
  pill: ['rgba(255, 248, 236, 0.14)', 'rgba(22, 23, 24, 0.1)'],
  cycle: ['rgba(255, 255, 255, 0.45)', 'rgba(22, 23, 24, 0.45)'],
  positive: [colors.onCardPositive, '#004A2E'],
  negative: [colors.onCardNegative, '#821004'],
} as const satisfies Record<string, TwoTone>;

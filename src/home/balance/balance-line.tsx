import { type ReactNode, useContext } from 'react';
import { View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { radius, space } from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { glide } from '@/ui/base/glide';
import type { BalanceView, BalanceViewLine } from './balance-views';
import { CardInk, INK, inkAt, type TwoTone } from './card-ink';
import type { LineFit } from './line-fit';
import type { Span } from './line-words';
import { ShimmerLine } from './shimmer-line';

/** The pill's space at each side of its line. */
export const LINE_PAD = space[4];

const TONES: Record<BalanceViewLine['tone'], TwoTone> = {
  plain: INK.text,
  positive: INK.positive,
  negative: INK.negative,
};

export const lineSpans = ({ pre, hi, post, tone }: BalanceViewLine): Span[] => [
  { text: pre, color: INK.muted },
  { text: hi, color: TONES[tone], medium: true },
  { text: post, color: INK.muted },
];

type BalanceLineProps = {
  view: Pick<BalanceView, 'line' | 'note'>;
  /** Null while it is being measured; the line is there already, but not to be seen. */
  fit: LineFit | null;
  /** For measuring: always to be seen, never moving. */
  still?: boolean;
};

/** What stands behind a balance, on a pill, with a note under it. */
export function BalanceLine({ view, fit, still = false }: BalanceLineProps) {
  /** Two lines would hold them only at their usual size. */
  const wraps = useLargeLetters();
  return (
    <View style={{ alignItems: 'center' }}>
      <Pill
        still={still}
        style={{ opacity: still || fit ? 1 : 0, borderRadius: wraps ? radius.md : radius.full }}
      >
        <ShimmerLine
          spans={lineSpans(view.line)}
          still={still}
          {...(!wraps && { oneLine: true, scale: fit?.scale, breakAt: fit?.breakAt })}
        />
      </Pill>
      {view.note && (
        <ShimmerLine
          spans={[{ text: view.note, color: INK.muted }]}
          still={still}
          style={{ marginTop: space[2] }}
        />
      )}
    </View>
  );
}

function Pill({ still, style, children }: { still: boolean; style: ViewStyle; children: ReactNode }) {
  const ink = useContext(CardInk);
  const fill = useAnimatedStyle(() => ({ backgroundColor: inkAt(INK.pill, ink?.value ?? 0) }));
  return (
    <Animated.View
      layout={still ? undefined : glide}
      style={[
        {
          maxWidth: '100%',
          paddingHorizontal: LINE_PAD,
          paddingVertical: space[1],
        },
        style,
        fill,
      ]}
    >
      {children}
    </Animated.View>
  );
}

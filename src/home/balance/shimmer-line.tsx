import { useContext, useEffect } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { View } from 'react-native';
import Animated, {
  interpolateColor,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { colors, duration, MAX_FONT_SCALE, space, textVariants } from '@/ui';
import { motion } from '@/ui/base/motion';
import { textScale } from '@/ui/base/scaled-text';
import { CardInk, inkAt, type TwoTone } from './card-ink';
import { piecesOf, rowsOf, type Span, tokensOf, type Word } from './line-words';
import { MovingText } from './moving-text';

type ShimmerLineProps = {
  spans: readonly Span[];
  /** Never moves; for measuring. */
  still?: boolean;
  oneLine?: boolean;
  scale?: number;
  /** The separator at which a single line breaks in two. */
  breakAt?: number | null;
  style?: StyleProp<ViewStyle>;
};

const SHIMMER_PEAK: TwoTone = [colors.onNavy, colors.text];
const FLASH_MS = 300;
const STAGGER_MS = 40;
const LAST_STAGGERED = 10;
const FAINT = 0.25;

/** A centred line that fades in while a shimmer runs over its words; other words enter anew. */
export function ShimmerLine({ spans, still = false, ...props }: ShimmerLineProps) {
  const words = tokensOf(spans);
  const text = words.map(({ word }) => word).join(' ');
  return <Sweep key={still ? 'still' : text} words={words} text={text} still={still} {...props} />;
}

type SweepProps = Omit<ShimmerLineProps, 'spans' | 'still'> & { words: Word[]; text: string; still: boolean };

function Sweep({ words, text, still, oneLine = false, scale = 1, breakAt = null, style }: SweepProps) {
  const reduced = useReducedMotion();
  const opacity = useSharedValue(still || reduced ? 1 : FAINT);
  useEffect(() => {
    if (!still) opacity.value = withTiming(1, motion.timing(duration.fast));
  }, [opacity, still]);
  const fade = useAnimatedStyle(() => ({ opacity: opacity.value }));
  const line: ViewStyle = {
    flexDirection: 'row',
    justifyContent: 'center',
    // As wide as a space between letters of that size.
    columnGap: space[1] * scale * Math.min(textScale(), MAX_FONT_SCALE),
    ...(!oneLine && { flexWrap: 'wrap', maxWidth: '100%' }),
  };
  return (
    <Animated.View accessible role="img" aria-label={text} style={[!oneLine && line, style, fade]}>
      {(oneLine ? rowsOf(words, breakAt) : piecesOf(words)).map((row) => (
        <View key={row.start} aria-hidden style={line}>
          {row.words.map((word, index) => (
            <SweptWord
              // biome-ignore lint/suspicious/noArrayIndexKey: the words of a line stay where they are.
              key={index}
              {...word}
              index={row.start + index}
              still={still || reduced}
              scale={scale}
              oneLine={oneLine}
            />
          ))}
        </View>
      ))}
    </Animated.View>
  );
}

type SweptWordProps = Word & { index: number; still: boolean; scale: number; oneLine: boolean };

function SweptWord({ word, color, medium, index, still, scale, oneLine }: SweptWordProps) {
  const ink = useContext(CardInk);
  const sweep = useSharedValue(still ? 1 : 0);
  useEffect(() => {
    if (still) return;
    const delay = Math.min(index, LAST_STAGGERED) * STAGGER_MS;
    sweep.value = withDelay(delay, withTiming(1, motion.timing(FLASH_MS)));
  }, [sweep, still, index]);
  const shine = useAnimatedStyle(() => {
    const mix = ink?.value ?? 0;
    const base = inkAt(color, mix);
    return { color: interpolateColor(sweep.value, [0, 0.5, 1], [base, inkAt(SHIMMER_PEAK, mix), base]) };
  });
  const look = medium ? textVariants.captionMedium : textVariants.caption;
  return (
    <MovingText
      numberOfLines={oneLine ? 1 : undefined}
      maxFontSizeMultiplier={MAX_FONT_SCALE}
      style={[look, scale !== 1 && { fontSize: look.fontSize * scale }, shine]}
    >
      {word}
    </MovingText>
  );
}

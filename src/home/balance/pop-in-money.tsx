import { useContext, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  Easing,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { toDollars } from '@/money/money';
import { colors, duration, MAX_FONT_SCALE_TIGHT, money, moneyText } from '@/ui';
import { textScale } from '@/ui/base/scaled-text';
import { CardInk, inkAt, type TwoTone } from './card-ink';
import { MovingText } from './moving-text';

type PopInMoneyProps = {
  cents: number;
  currency: string;
  color: TwoTone;
  /** Of what stands behind the decimal point. */
  faint?: TwoTone;
  signed?: boolean;
};

type Printed = { text: string /** Characters after this one are faint; -1 for none. */; dimFrom: number };

const RISE = 8;
const STAGGER_MS = 30;
const LAST_STAGGERED = 7;
const POP = { duration: duration.base, easing: Easing.bezier(0.34, 1.45, 0.64, 1) };
/** Until the last character of a figure that leaves is gone. */
const LEAVING_MS = duration.base + 240;
/** Longer figures are drawn smaller, so that the largest amounts stay on one line of a small phone. */
const FULL_SIZE_CHARACTERS = 12;

/** An amount whose characters rise into place one after another; a new amount lets the old one rise away. */
export function PopInMoney({
  cents,
  currency,
  color,
  faint = colors.textFaint,
  signed = false,
}: PopInMoneyProps) {
  const { text, point } = moneyText(toDollars(cents), currency, signed);
  const [{ printed, from, generation }, setState] = useState<{
    printed: Printed;
    from: Printed | null;
    generation: number;
  }>({ printed: { text, dimFrom: cents === 0 ? -1 : point }, from: null, generation: 0 });
  if (text !== printed.text) {
    setState({
      printed: { text, dimFrom: cents === 0 ? -1 : point },
      from: printed,
      generation: generation + 1,
    });
  }

  const leaving = from !== null;
  useEffect(() => {
    if (!leaving) return;
    const timer = setTimeout(
      () => setState((now) => (now.generation === generation ? { ...now, from: null } : now)),
      LEAVING_MS,
    );
    return () => clearTimeout(timer);
  }, [leaving, generation]);

  return (
    <View accessible role="img" aria-label={text} style={{ alignSelf: 'stretch' }}>
      <Figure key={`in ${generation}`} {...printed} color={color} faint={faint} />
      {from && (
        <View
          aria-hidden
          style={[StyleSheet.absoluteFill, { justifyContent: 'center', pointerEvents: 'none' }]}
        >
          <Figure key={`out ${generation}`} {...from} color={color} faint={faint} out />
        </View>
      )}
    </View>
  );
}

type FigureProps = Printed & { color: TwoTone; faint: TwoTone; out?: boolean };

function Figure({ text, dimFrom, color, faint, out = false }: FigureProps) {
  const characters = [...text];
  const letters = Math.min(textScale(), MAX_FONT_SCALE_TIGHT);
  const scale = Math.min(1, FULL_SIZE_CHARACTERS / (characters.length * letters));
  return (
    <View aria-hidden style={{ flexDirection: 'row', justifyContent: 'center' }}>
      {characters.map((character, index) => (
        <Character
          // biome-ignore lint/suspicious/noArrayIndexKey: a figure never changes; another one is drawn anew.
          key={index}
          index={index}
          color={dimFrom > 0 && index > dimFrom ? faint : color}
          scale={scale}
          out={out}
        >
          {character}
        </Character>
      ))}
    </View>
  );
}

type CharacterProps = { children: string; index: number; color: TwoTone; scale: number; out: boolean };

function Character({ children, index, color, scale, out }: CharacterProps) {
  const ink = useContext(CardInk);
  const still = useReducedMotion();
  const end = out ? 0 : 1;
  const progress = useSharedValue(still ? end : 1 - end);
  useEffect(() => {
    progress.value = withDelay(Math.min(index, LAST_STAGGERED) * STAGGER_MS, withTiming(end, POP));
  }, [progress, index, end]);
  const pose = useAnimatedStyle(() => ({
    color: inkAt(color, ink?.value ?? 0),
    opacity: Math.min(Math.max(progress.value, 0), 1),
    transform: [{ translateY: still ? 0 : (out ? progress.value - 1 : 1 - progress.value) * RISE }],
  }));
  return (
    <MovingText
      maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
      style={[money.display, scale < 1 && { fontSize: money.display.fontSize * scale }, pose]}
    >
      {children}
    </MovingText>
  );
}

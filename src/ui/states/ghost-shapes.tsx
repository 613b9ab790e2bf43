/*
 * Draws the small grey sketches of cards that stand in for missing content. A few building blocks,
 * a bar, a line of them and a spacer, make up every sketch, and a table finds the sketch by its
 * kind. The pieces come as fragments without a frame, so the parent decides on the card's size,
 * padding and the gaps between lines.
 */
import type { ReactNode } from 'react';
import { View, type ViewStyle } from 'react-native';
import { colors } from '../base/tokens';
import { ghostGrey } from './skeleton';

/** The sketch of one kind of card. An unknown kind draws nothing. */
export function GhostShapes({ kind }: { kind: string }) {
  // The table's type promises a node for every string, so `??` covers the kinds that it lacks.
  return SKETCHES[kind] ?? null;
}

/** The one sketch of small ghosts, whatever their kind. */
export function SmallGhostShapes() {
  // The first bar fills its line and the second stops at 52, so the two look like texts of
  // different length.
  return (
    <>
      <Line gap={8}>
        <Bar w={16} h={16} />
        <Bar />
      </Line>
      <Line gap={8}>
        <Bar w={16} h={16} />
        <Bar w={52} />
      </Line>
    </>
  );
}

type BarProps = {
  /** Without a width the bar takes the free space of its line, or of the card. */
  w?: number;
  /**
   * For a bar without a width this is the least height, not a fixed one.
   */
  h?: number;
  /**
   * Half the height unless given, which makes round ends, and a disc where `w` equals `h`: 16 by
   * 16 gets a radius of 8.
   */
  r?: number;
  /** The tone of grey. */
  c?: number;
  style?: ViewStyle;
};

function Bar({ w, h = 7, r = h / 2, c = 0.08, style }: BarProps) {
  // `flex` works along the parent's direction. In a `Line` the bar grows in width and `minHeight`
  // gives it its height; directly in a card that stacks its parts, it grows in height instead.
  const extent: ViewStyle = w === undefined ? { flex: 1, minHeight: h } : { width: w, height: h };
  // `style` comes last, so the chat bubbles can sharpen one corner to 3 while the others keep `r`.
  return <View style={[extent, { borderRadius: r, backgroundColor: ghostGrey(c) }, style]} />;
}

function Line({ gap, children }: { gap: number; children: ReactNode }) {
  return <View style={{ flexDirection: 'row', alignItems: 'center', gap }}>{children}</View>;
}

function Free() {
  // Pushes what follows it to the end of the line.
  return <View style={{ flex: 1 }} />;
}

/**
 * Without `text` the middle bar itself fills the line. With a width it can't, so `Free` takes the
 * rest and the last bar stays at the right edge in both cases.
 */
function ListLine({ text }: { text?: number }) {
  return (
    <Line gap={8}>
      <Bar w={18} h={18} r={6} />
      <Bar w={text} />
      {text !== undefined && <Free />}
      <Bar w={22} c={0.115} />
    </Line>
  );
}

/**
 * The ring is a bare view, since `Bar` fills its shape with grey and this one has to stay hollow.
 */
function CheckLine({ text }: { text: number }) {
  return (
    <Line gap={8}>
      <View
        style={{ width: 12, height: 12, borderRadius: 6, borderWidth: 2, borderColor: ghostGrey(0.125) }}
      />
      <Bar w={text} />
    </Line>
  );
}

/**
 * Neither bar has a width, so they share the line equally: 107 wide would give 50 each beside the
 * gap of 7.
 */
function TileLine() {
  return (
    <Line gap={7}>
      <Bar h={30} r={9} c={0.06} />
      <Bar h={30} r={9} c={0.06} />
    </Line>
  );
}

/**
 * The elements are made once, when the module loads, and used again for each ghost; that works
 * because they take no props from outside. The calls of `ghostGrey` and the colours written
 * directly in here are also read at that moment, so their modules must have loaded by then.
 */
const SKETCHES: Record<string, ReactNode> = {
  rows: (
    <>
      <ListLine />
      <ListLine text={56} />
      <ListLine text={40} />
    </>
  ),
  balance: (
    <>
      <Bar w={46} h={6} />
      <Bar w={92} h={16} r={6} c={0.115} />
      <Line gap={6}>
        <Bar w={44} h={16} c={0.06} />
        <Bar w={36} h={16} c={0.06} />
      </Line>
    </>
  ),
  person: (
    <>
      <Line gap={10}>
        <Bar w={30} h={30} />
        <View style={{ gap: 6 }}>
          <Bar w={62} h={8} c={0.107} />
          <Bar w={38} h={6} c={0.07} />
        </View>
      </Line>
      <Line gap={8}>
        <Bar h={22} r={8} c={0.06} />
        <Bar h={22} r={8} c={0.06} />
      </Line>
    </>
  ),
  checklist: (
    <>
      <CheckLine text={80} />
      <CheckLine text={58} />
      <CheckLine text={70} />
    </>
  ),
  trip: (
    <>
      <Bar r={10} c={0.07} />
      <Bar w={78} h={8} c={0.107} />
      <Bar w={46} h={6} c={0.07} />
    </>
  ),
  tiles: (
    <>
      <TileLine />
      <TileLine />
    </>
  ),
  chat: (
    <>
      <Bar w={86} h={18} c={0.06} style={{ borderBottomLeftRadius: 3 }} />
      <Bar w={64} h={18} c={0.107} style={{ alignSelf: 'flex-end', borderBottomRightRadius: 3 }} />
      <Bar w={54} h={18} c={0.06} style={{ borderBottomLeftRadius: 3 }} />
    </>
  ),
  calendar: (
    <>
      <Line gap={6}>
        <Bar w={20} h={20} c={0.107} />
        <Bar w={20} h={20} c={0.06} />
        <Bar w={20} h={20} c={0.06} />
        <Bar w={20} h={20} c={0.06} />
        <Bar w={20} h={20} c={0.06} />
      </Line>
      <Bar w={96} h={8} c={0.107} />
      <Bar w={58} h={6} c={0.07} />
    </>
  ),
  settings: (
    <>
      <Bar w={52} h={6} c={0.07} />
      <Line gap={10}>
        <Bar w={22} h={22} r={7} c={0.107} />
        <Bar w={54} h={8} c={0.107} />
        <Free />
        <View
          style={{ width: 34, height: 20, padding: 2, borderRadius: 10, backgroundColor: ghostGrey(0.07) }}
        >
          <View style={{ width: 16, height: 16, borderRadius: 8, backgroundColor: colors.card }} />
        </View>
      </Line>
      <Bar w={88} h={6} c={0.06} />
    </>
  ),
  page: (
    <>
      <Bar w={66} h={10} c={0.107} />
      <Bar w={112} h={6} c={0.07} />
      <Bar w={88} h={6} c={0.07} />
      <Bar r={8} c={0.047} />
    </>
  ),
};

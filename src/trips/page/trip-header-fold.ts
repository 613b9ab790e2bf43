/*
 * Works out how the open trip header turns into the folded bar, and hands each piece its animated
 * style. foldOf turns the measured boxes into one geometry, and useFoldLook derives one pose from
 * it and the collapse progress. All styles read that same pose, so the pieces move in step. Until
 * the needed boxes have been measured the geometry is null, and the styles fall back to the open
 * look.
 */
import type { LayoutRectangle } from 'react-native';
import { useAnimatedStyle, useDerivedValue } from 'react-native-reanimated';
import { HEADER_ROW, HEADER_SLOT_GAP, headerSlotWidth, type } from '@/ui';
import {
  type HeaderCollapse,
  pieceStyle,
  type TripFades,
  type TripFoldGeometry,
  tripGeometry,
  tripPose,
} from '@/ui/headers';
import type { TitleLayout } from '@/ui/headers/app-header';
import { HEADER_EDGE, HEADER_LEADING_GAP } from '@/ui/headers/header-metrics';

/** The cover's sizes beside the trip's phase, and in the folded bar. */
export const COVER_SIZE = type.title1.fontSize;
export const BAR_COVER_SIZE = type.title3.fontSize;
/**
 * The name and the emoji shrink by this one factor, so they keep their proportions to each other
 * in the bar.
 */
const SCALE = BAR_COVER_SIZE / COVER_SIZE;
const RING_BAR = 32;
/** So far the ring's number stands above its middle, for the word below it. */
export const NUMERAL_RAISE = type.micro.lineHeight / 2;
/** The bar keeps room at its end for the ring beside the button. */
export const BAR_SLOT = headerSlotWidth(1) + HEADER_SLOT_GAP + RING_BAR;

const FADES: TripFades = {
  aside: 26,
  line: 24,
  sub: 70,
  chip: 84,
  coverFrom: 20,
  coverTo: 110,
  cover: 0.16,
  hairline: 30,
  name: 30,
  recentre: 70,
  chipScale: 0.18,
  numeralRaise: NUMERAL_RAISE,
};

/**
 * These must all be measured before anything can fold. The copy is not among them: foldOf does
 * without it and passes null.
 */
const BOXES = ['band', 'content', 'column', 'coverRow', 'emoji', 'name', 'ringColumn', 'ring'] as const;
type Box = (typeof BOXES)[number];

/** Where a nested piece stands in the band. */
function placed(chain: readonly LayoutRectangle[]): LayoutRectangle {
  // A layout is relative to its parent, so the offsets add up along the chain while the size is
  // the last piece's own. Offsets of 10, 20 and 5 give 35. The chain must name each box between
  // the band and the piece.
  const { width = 0, height = 0 } = chain.at(-1) ?? {};
  return {
    x: chain.reduce((sum, { x }) => sum + x, 0),
    y: chain.reduce((sum, { y }) => sum + y, 0),
    width,
    height,
  };
}

/** Where the pieces stand and where they go, once all have been measured. */
export const foldOf =
  (top: number) =>
  (boxes: Partial<Record<Box | 'copy', LayoutRectangle>>, bar: TitleLayout): TripFoldGeometry | null => {
    if (!BOXES.every((name) => boxes[name])) return null;
    const { band, content, column, coverRow, emoji, name, ringColumn, ring } = boxes as Record<
      Box,
      LayoutRectangle
    >;
    // The ring's centre lies half a ring, 16, in from the slot's left edge, so the ring takes the
    // start of the slot and leaves the rest to the button.
    return tripGeometry(
      {
        band,
        emoji: placed([content, column, coverRow, emoji]),
        name: placed([content, column, name]),
        ring: placed([content, ringColumn, ring]),
        copy: boxes.copy ?? null,
        bar,
        top,
        row: HEADER_ROW,
      },
      {
        nameScale: SCALE,
        emojiScale: SCALE,
        line: type.title1.lineHeight,
        ringBar: RING_BAR,
        gap: HEADER_LEADING_GAP,
        ringCentre: band.width - HEADER_EDGE - BAR_SLOT + RING_BAR / 2,
      },
    );
  };

/** The styles of all pieces, from one pose. */
export function useFoldLook(
  geometry: Readonly<{ value: TripFoldGeometry | null }>,
  { progress, reduced }: HeaderCollapse,
) {
  const pose = useDerivedValue(
    () => geometry.value && tripPose(geometry.value, progress.value, reduced.value, FADES),
  );
  // Hooks must run in the same order on every render, so each style is made here, even for a piece
  // that isn't drawn.
  return {
    emoji: useAnimatedStyle(() => (pose.value ? pieceStyle(pose.value.emoji) : {})),
    name: useAnimatedStyle(() => (pose.value ? pieceStyle(pose.value.name) : {})),
    ring: useAnimatedStyle(() => (pose.value ? pieceStyle(pose.value.ring) : {})),
    wrappedName: useAnimatedStyle(() => ({ opacity: pose.value?.nameOpacity ?? 1 })),
    copy: useAnimatedStyle(() => ({ opacity: pose.value?.copyOpacity ?? 0 })),
    chip: useAnimatedStyle(() => ({
      opacity: pose.value?.chip.opacity ?? 1,
      transform: [{ scale: pose.value?.chip.scale ?? 1 }],
    })),
    line: useAnimatedStyle(() => ({ opacity: pose.value?.line ?? 1 })),
    aside: useAnimatedStyle(() => ({ opacity: pose.value?.aside ?? 1 })),
    sub: useAnimatedStyle(() => ({ opacity: pose.value?.sub ?? 1 })),
    numeral: useAnimatedStyle(() => ({
      transform: [{ translateY: pose.value?.numeralY ?? -NUMERAL_RAISE }],
    })),
    cover: useAnimatedStyle(() => ({
      opacity: pose.value?.cover ?? FADES.cover,
      transform: [{ translateY: pose.value?.ground.carry ?? 0 }],
    })),
    ground: useAnimatedStyle(() => ({
      opacity: pose.value?.ground.opacity ?? 1,
      transform: [{ translateY: pose.value?.ground.y ?? 0 }],
    })),
    hairline: useAnimatedStyle(() => ({
      opacity: pose.value?.hairline.opacity ?? 0,
      transform: [{ translateY: pose.value?.hairline.y ?? 0 }],
    })),
  };
}

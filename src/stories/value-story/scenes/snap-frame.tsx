/*
 * Plays the reading of a receipt: a photo is scanned, what was found pops up beside it, and a
 * status card goes from reading to done. One beat from useBeats drives it all, and two flags taken
 * from it, reading and done, start and stop the working animations. The chips show demo values
 * that are known from the start; only their appearance is timed. A pause is passed on to the sweep
 * and the orb as well, since they run on their own between beats.
 */
import { type ReactNode, useState } from 'react';
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { RECEIPT, RECEIPT_SHOP, RECEIPT_WHEN, receiptTotal } from '@/first-run/demo';
import {
  Appear,
  Check,
  Counted,
  Crossfade,
  castShadow,
  INK,
  MARIGOLD,
  MoneyFigure,
  MUTED,
  NAVY,
  RECEIPT_PHOTO,
  T,
  useBeats,
  WHITE,
} from '@/first-run/story-kit';
import { duration } from '@/ui/base/motion';
import { BorderBeam, BRACKET_STROKE, bracketPath, ScanSweep, ThinkingOrb } from '@/ui/working';
import { Panel } from '../../page/panel';

/**
 * Done comes at 3700, so the finished state is seen for 500 ms.
 */
export const SNAP_SCENE_MS = 4200;

const BEATS = [150, 550, 700, 1300, 1750, 2200, 2650, 3350, 3700];
/**
 * Numbers count from one into BEATS. From shop to items the finds come 450 ms apart; the item
 * count then has 700 ms before its tick.
 */
const BEAT = {
  receipt: 1,
  brackets: 2,
  reading: 3,
  shop: 4,
  total: 5,
  when: 6,
  items: 7,
  ticked: 8,
  done: 9,
};

/**
 * Larger than the photo by 4 on every side, which is the room in which the brackets stand around
 * it.
 */
const GROUP = { width: 188, height: 298 };
/**
 * Shared by the picture, its frame and the sweep, so that the scan covers the photo to its rounded
 * corners.
 */
const PHOTO = { width: 180, height: 290, radius: 16 };
/**
 * A stroke is drawn half to each side of its path, so the path is inset by half a stroke to keep
 * it from being cut off at the edge of the Svg. With a stroke of 3, the path would run from 1.5 to
 * 186.5 and the ink from 0 to 188. It depends on constants only, so it is built once for the
 * module.
 */
const BRACKETS = bracketPath(
  {
    x: BRACKET_STROKE / 2,
    y: BRACKET_STROKE / 2,
    w: GROUP.width - BRACKET_STROKE,
    h: GROUP.height - BRACKET_STROKE,
  },
  14,
  26,
  ['tl', 'br'],
);

/** A photo of a receipt is read. */
export function SnapFrame({ paused }: { paused: boolean }) {
  const beat = useBeats(BEATS, paused);
  // Computed on the first render and kept through the beats.
  const [total] = useState(receiptTotal);
  // Stays true after the reading is over, because the status card has to remain; what should run
  // only during the reading also asks for !done.
  const reading = beat >= BEAT.reading;
  const done = beat >= BEAT.done;

  // The sweep fades out when done and is paused as well, so it doesn't go on running unseen; the
  // orb also rests until the reading begins. Crossfade gets a short word as its text, which
  // changes once, while the real sentences are its children. The beam's radius of 20 and width of
  // 1 repeat the border of the status card and have to follow it.
  return (
    <Panel ground={NAVY}>
      <Appear on={beat >= BEAT.receipt} rotate={-4} style={styles.receipt}>
        <View style={styles.photo}>
          <Image source={RECEIPT_PHOTO} accessibilityIgnoresInvertColors alt="" style={styles.picture} />
          <Appear on={!done} ms={duration.base} style={StyleSheet.absoluteFill}>
            <ScanSweep {...PHOTO} sweeping={reading} paused={paused || done} />
          </Appear>
        </View>
        <Appear on={beat >= BEAT.brackets} style={StyleSheet.absoluteFill}>
          <Svg {...GROUP}>
            <Path
              d={BRACKETS}
              fill="none"
              stroke={WHITE}
              strokeWidth={BRACKET_STROKE}
              strokeLinecap="round"
              strokeLinejoin="round"
            />
          </Svg>
        </Appear>
      </Appear>

      <ReadChip on={beat >= BEAT.shop} label="SHOP" style={{ right: 18, top: 52 }}>
        <T size={15} weight="700">
          {RECEIPT_SHOP}
        </T>
      </ReadChip>
      <ReadChip on={beat >= BEAT.total} label="TOTAL" style={{ right: 30, top: 128 }}>
        <MoneyFigure cents={total} size={20} track={-0.4} faint="dot" />
      </ReadChip>
      <ReadChip on={beat >= BEAT.when} label="WHEN" style={{ right: 14, top: 214 }}>
        <T size={15} weight="700">
          {RECEIPT_WHEN}
        </T>
      </ReadChip>

      <Appear on={beat >= BEAT.items} style={styles.items}>
        <Appear on={beat >= BEAT.ticked}>
          <Check on={beat >= BEAT.ticked} size={14} color={INK} />
        </Appear>
        <Counted to={RECEIPT.length} go={beat >= BEAT.items}>
          {(count) => (
            <T size={13} weight="700">
              {Math.round(count)} items read
            </T>
          )}
        </Counted>
      </Appear>

      <Appear on={reading} style={styles.status}>
        <BorderBeam active={reading && !done} radius={20} borderWidth={1} strength={1} />
        <View style={styles.sign}>
          <Appear on={!done} ms={duration.fast}>
            <ThinkingOrb state="solving" size={64} displaySize={44} paused={paused || !reading || done} />
          </Appear>
          <Appear on={done} style={styles.disc}>
            <Check on={done} size={22} color={INK} />
          </Appear>
        </View>
        <Crossfade text={done ? 'done' : 'reading'} style={{ flex: 1 }}>
          <View style={styles.words}>
            <T size={17} weight="500">
              {done ? 'Receipt read' : 'Reading receipt…'}
            </T>
            <T size={13} color={MUTED}>
              {done
                ? `${RECEIPT_SHOP}, the total and ${RECEIPT.length} items.`
                : 'Finding the shop, the items and the total.'}
            </T>
          </View>
        </Crossfade>
      </Appear>
    </Panel>
  );
}

/**
 * The style carries the chip's place on the panel; children are the value under the label.
 */
type ReadChipProps = { on: boolean; label: string; style: StyleProp<ViewStyle>; children: ReactNode };

/** Something that was found on the receipt. */
const ReadChip = ({ on, label, style, children }: ReadChipProps) => (
  <Appear on={on} style={[styles.chip, style]}>
    <T size={11} weight="600" track={0.6} color={MUTED}>
      {label}
    </T>
    {children}
  </Appear>
);

/**
 * The photo's offset of 4 centres it in the group: 4 + 180 + 4 = 188. Chips get their right and
 * top from the caller, whose style comes second and wins. Sign, disc and the orb's displaySize are
 * all 44, so the tick takes the orb's place without moving the words beside it.
 */
const styles = StyleSheet.create({
  receipt: { position: 'absolute', left: 30, top: 30, ...GROUP },
  photo: {
    position: 'absolute',
    left: 4,
    top: 4,
    width: PHOTO.width,
    height: PHOTO.height,
    borderRadius: PHOTO.radius,
    backgroundColor: WHITE,
    ...castShadow(0.3, 16, 10),
  },
  picture: { width: PHOTO.width, height: PHOTO.height, borderRadius: PHOTO.radius, resizeMode: 'cover' },
  chip: {
    position: 'absolute',
    gap: 2,
    paddingVertical: 10,
    paddingHorizontal: 14,
    borderRadius: 16,
    backgroundColor: WHITE,
    ...castShadow(0.2, 12, 8),
  },
  items: {
    position: 'absolute',
    right: 34,
    top: 290,
    height: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 14,
    borderRadius: 999,
    backgroundColor: MARIGOLD,
  },
  status: {
    position: 'absolute',
    left: 16,
    right: 16,
    bottom: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderWidth: 1,
    borderColor: WHITE,
    borderRadius: 20,
    backgroundColor: WHITE,
  },
  sign: { width: 44, height: 44 },
  disc: {
    position: 'absolute',
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: MARIGOLD,
  },
  // As high as the longer of its texts, so that the card keeps its height.
  words: { minHeight: 56, justifyContent: 'center' },
});

import { clamp01 } from '../base/clamp01';
import {
  fadeOut,
  foldFrame,
  type GroundPose,
  groundPose,
  longNameOpacity,
  type PieceDelta,
  type PiecePose,
  piecePose,
  ramp,
} from './fold-frame';
import {
  barMiddle,
  type FoldConstants,
  type FoldMeasures,
  type Frame,
  foldedName,
  foldedPicture,
  isLongName,
  titleRoom,
} from './fold-geometry';

export type TripMeasures = FoldMeasures & { emoji: Frame; ring: Frame };

type TripConstants = FoldConstants & {
  emojiScale: number;
  /** The ring's width in the bar. */
  ringBar: number;
  /** Where its middle stands there. */
  ringCentre: number;
};

export type TripFoldGeometry = {
  /** Heights of the band, open and folded. */
  expanded: number;
  collapsed: number;
  emoji: PieceDelta;
  name: PieceDelta;
  ring: PieceDelta;
  /** In the bar the name needs its copy on one line. */
  long: boolean;
  /** The width that the copy may take, before it shrinks. */
  nameRoom: number;
};

/** The trip page's header: an emoji, a name and a day ring that fold into the bar. */
export function tripGeometry(m: TripMeasures, c: TripConstants): TripFoldGeometry {
  const nameRoom = titleRoom(m, m.emoji.width * c.emojiScale, c.gap) / c.nameScale;
  const long = isLongName(m, nameRoom, c.line);
  const nameWidth = long ? (m.copy?.width ?? nameRoom) : m.name.width;
  return {
    expanded: m.band.height,
    collapsed: m.top + m.row,
    emoji: foldedPicture(m.emoji, c.emojiScale, m, c.gap),
    name: foldedName(m, c.nameScale, long ? c.line : m.name.height, nameWidth * c.nameScale),
    ring: {
      dx: c.ringCentre - (m.ring.x + m.ring.width / 2),
      dy: barMiddle(m) - (m.ring.y + m.ring.height / 2),
      scale: c.ringBar / m.ring.width,
    },
    long,
    nameRoom,
  };
}

/** Over which stretches of the band edge's travel the pieces of the trip header fade, and to what. */
export type TripFades = {
  /** A long name hands over to its copy. */
  name: number;
  chip: number;
  /** The chip's scale when it has gone. */
  chipScale: number;
  /** The line under the name. */
  line: number;
  /** The caption under the ring. */
  aside: number;
  /** The small caption inside the ring. */
  sub: number;
  coverFrom: number;
  coverTo: number;
  /** The cover drawing's opacity while the header is open. */
  cover: number;
  /** How far the ring's figure makes room for its caption … */
  numeralRaise: number;
  /** … and over which travel it comes back to the middle. */
  recentre: number;
  /** The last stretch, over which the bar's hairline comes. */
  hairline: number;
};

export type TripFoldPose = {
  emoji: PiecePose;
  name: PiecePose;
  ring: PiecePose;
  nameOpacity: number;
  copyOpacity: number;
  chip: { opacity: number; scale: number };
  line: number;
  aside: number;
  sub: number;
  cover: number;
  numeralY: number;
  ground: GroundPose;
  hairline: { y: number; opacity: number };
  bandHeight: number;
};

export function tripPose(
  g: TripFoldGeometry,
  progress: number,
  reduced: boolean,
  k: TripFades,
): TripFoldPose {
  'worklet';
  const frame = foldFrame(progress, reduced);
  const distance = Math.max(0, g.expanded - g.collapsed);
  const edge = distance * frame.band;
  const { name, copy } = longNameOpacity(edge, progress, reduced, g.long, k.name);
  const chipGone = reduced ? clamp01(progress) : ramp(edge, 0, k.chip);
  const recentred = reduced ? frame.travel : ramp(edge, 0, k.recentre);
  return {
    emoji: piecePose(g.emoji, frame),
    name: piecePose(g.name, frame),
    ring: piecePose(g.ring, frame),
    nameOpacity: name,
    copyOpacity: copy,
    chip: { opacity: 1 - chipGone, scale: reduced ? 1 : 1 + (k.chipScale - 1) * chipGone },
    line: fadeOut(edge, progress, reduced, 0, k.line),
    aside: fadeOut(edge, progress, reduced, 0, k.aside),
    sub: fadeOut(edge, progress, reduced, 0, k.sub),
    cover: fadeOut(edge, progress, reduced, k.coverFrom, k.coverTo, k.cover),
    numeralY: -k.numeralRaise * (1 - recentred),
    ground: groundPose(frame, distance),
    hairline: {
      y: -edge,
      opacity: reduced
        ? frame.band * frame.show
        : ramp(edge, Math.max(0, distance - k.hairline), Math.max(distance, 1)),
    },
    bandHeight: g.expanded - edge,
  };
}

import { clamp01 } from '../base/clamp01';

// A worklet holds the functions that stand above it; those below don't exist yet when it is made.

/** 0 up to `from`, 1 from `to` on, straight between; a step when there is no way between them. */
export function ramp(value: number, from: number, to: number): number {
  'worklet';
  if (to <= from) return value >= to ? 1 : 0;
  return clamp01((value - from) / (to - from));
}

/** An open header folds beyond this scroll offset … */
const FOLD_AT = 24;
/** … and a folded one opens before this one, so that a page that rests between them doesn't flicker. */
const OPEN_AT = 8;

export function nextFolded(folded: boolean, offset: number, travel: number): boolean {
  'worklet';
  if (travel <= 0) return false;
  return folded ? offset >= OPEN_AT : offset > FOLD_AT;
}

/** What a header's progress means for its parts; every field goes from 0 to 1. */
export type FoldFrame = {
  /** How far the moving pieces are on their way. */
  travel: number;
  /** Their opacity. */
  show: number;
  /** How far the band's lower edge has risen. */
  band: number;
  /** How far the band's background has slid up. */
  edge: number;
  /** Its opacity. */
  ground: number;
};

/** Under reduced motion nothing travels: pieces fade out at home and come back where they land. */
export function foldFrame(progress: number, reduced: boolean): FoldFrame {
  'worklet';
  const part = clamp01(progress);
  if (!reduced) return { travel: part, show: 1, band: part, edge: part, ground: 1 };
  const landed = part >= 0.5 ? 1 : 0;
  return { travel: landed, show: Math.abs(1 - 2 * part), band: landed, edge: 0, ground: 1 - part };
}

/** The opacity of a piece that goes while the band's edge travels from `from` to `to`. */
export function fadeOut(
  edge: number,
  progress: number,
  reduced: boolean,
  from: number,
  to: number,
  full = 1,
): number {
  'worklet';
  return full * (1 - (reduced ? clamp01(progress) : ramp(edge, from, to)));
}

/** Where a moving piece goes when the header is folded, and the scale that it ends at. */
export type PieceDelta = { dx: number; dy: number; scale: number };

export type PiecePose = { x: number; y: number; scale: number; opacity: number };

export function piecePose(delta: PieceDelta, { travel, show }: FoldFrame): PiecePose {
  'worklet';
  return {
    x: delta.dx * travel,
    y: delta.dy * travel,
    scale: 1 + (delta.scale - 1) * travel,
    opacity: show,
  };
}

export function pieceStyle({ x, y, scale, opacity }: PiecePose) {
  'worklet';
  return { opacity, transform: [{ translateX: x }, { translateY: y }, { scale }] };
}

/** The band's background; `carry` is how far its content must be moved back to stay where it was. */
export type GroundPose = { y: number; opacity: number; carry: number };

export function groundPose({ edge, ground }: FoldFrame, distance: number): GroundPose {
  'worklet';
  return { y: -distance * edge, opacity: ground, carry: distance * edge };
}

/** A name too long for the bar hands over to a copy of itself on one line. */
export function longNameOpacity(
  edge: number,
  progress: number,
  reduced: boolean,
  long: boolean,
  span: number,
): { name: number; copy: number } {
  'worklet';
  if (!long) return { name: 1, copy: 0 };
  const name = reduced ? 1 - foldFrame(progress, true).travel : fadeOut(edge, progress, false, 0, span);
  return { name, copy: 1 - name };
}

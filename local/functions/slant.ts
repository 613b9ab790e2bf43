/**
 * In a photo that was not taken from right above, rows at the head run in another direction than those at the foot. The
 * recogniser turns a photo only as a whole, and then loses the prices at the end of the rows that are still crooked.
 */

type Point = { x: number; y: number };

export type Slant = {
  /** By how much the row in the middle falls with each pixel to the right. */
  fall: number;
  /** By how much more one does with each pixel that it stands further down. */
  more: number;
};

export const LEVEL: Slant = { fall: 0, more: 0 };

/** Fewer rows may all be misread. */
const MIN_ROWS = 4;

/** Of rows by where they begin and end, as seen from the middle of the picture. */
export function slantOf(ends: readonly (readonly [Point, Point])[]): Slant {
  if (ends.length < MIN_ROWS) return LEVEL;
  const rows = ends
    .map(([from, to]) => ({ y: (from.y + to.y) / 2, fall: (to.y - from.y) / (to.x - from.x) }))
    .sort((a, b) => a.y - b.y);
  const half = Math.floor(rows.length / 2);
  const more = median(
    rows.slice(half).map((row, at) => {
      const above = rows[at] ?? row;
      return (row.fall - above.fall) / Math.max(1, row.y - above.y);
    }),
  );
  const fall = median(rows.map((row) => row.fall - more * row.y));
  // Rows that are level already seem to fall by the tails of their letters, each in its own way.
  const seen = median(rows.map((row) => Math.abs(row.fall)));
  const left = median(rows.map((row) => Math.abs(row.fall - fall - more * row.y)));
  return left < seen / 2 ? { fall, more } : LEVEL;
}

/**
 * Where that stands which belongs at a point when all rows are level, from the middle of a photo. The slant is that of the
 * photo as it was turned.
 */
export function slanted({ x, y }: Point, { fall, more }: Slant, turn: number): Point {
  const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
  const [right, down] = [x * cos - y * sin, x * sin + y * cos];
  const lower = (fall + more * down) * right;
  return { x: x + lower * sin, y: y + lower * cos };
}

const median = (values: readonly number[]): number =>
  [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;

/** The length of a bracket's arm. */
const BRACKET = 30;
export const BRACKET_STROKE = 3;

/** In the order in which they are drawn. */
const CORNERS = ['tl', 'tr', 'br', 'bl'] as const;
export type Corner = (typeof CORNERS)[number];

type Rect = { x: number; y: number; w: number; h: number };

/** The path of the short rounded angles that mark the corners of a scanner's frame. */
export function bracketPath(
  { x, y, w, h }: Rect,
  radius: number,
  length = BRACKET,
  corners: readonly Corner[] = CORNERS,
): string {
  const right = x + w;
  const bottom = y + h;
  const arc = `A ${radius} ${radius} 0 0 1`;
  const paths = {
    tl: `M ${x} ${y + length} L ${x} ${y + radius} ${arc} ${x + radius} ${y} L ${x + length} ${y}`,
    tr: `M ${right - length} ${y} L ${right - radius} ${y} ${arc} ${right} ${y + radius} L ${right} ${y + length}`,
    br: `M ${right} ${bottom - length} L ${right} ${bottom - radius} ${arc} ${right - radius} ${bottom} L ${right - length} ${bottom}`,
    bl: `M ${x + length} ${bottom} L ${x + radius} ${bottom} ${arc} ${x} ${bottom - radius} L ${x} ${bottom - length}`,
  };
  return CORNERS.flatMap((corner) => (corners.includes(corner) ? paths[corner] : [])).join(' ');
}

export type Rect = { x: number; y: number; width: number; height: number };

export const BUBBLE_MARGIN = 8;
const GAP = 6;

/** Above the face where there is room, else below; never closer to the sides than the margin. */
export function placeBubble(
  face: Rect,
  bubble: { width: number; height: number },
  screen: { width: number; top: number },
): { left: number; top: number } {
  const centred = face.x + face.width / 2 - bubble.width / 2;
  const rightmost = screen.width - BUBBLE_MARGIN - bubble.width;
  const above = face.y - GAP - bubble.height;
  return {
    left: Math.min(Math.max(centred, BUBBLE_MARGIN), rightmost),
    top: above >= screen.top + BUBBLE_MARGIN ? above : face.y + face.height + GAP,
  };
}

/** Pixels per second from which a release counts as a flick. */
const FLICK = 500;

/** The whole number next to a position, halves upward. */
function nearestPage(position: number): number {
  'worklet';
  return Math.floor(position + 0.5);
}

/** Where the pages stand under the finger: beyond the last page in reach they follow at a third of its pace. */
export function draggedTo(raw: number, start: number, maxIndex: number): number {
  'worklet';
  const last = Math.max(maxIndex, nearestPage(start));
  if (raw < 0) return raw / 3;
  return raw > last ? last + (raw - last) / 3 : raw;
}

/** The page on which a swipe ends: one away from where it began at most. */
export function releasedTo(swipe: {
  start: number;
  position: number;
  /** Horizontal, in pixels per second; negative towards the next page. */
  velocity: number;
  maxIndex: number;
  count: number;
}): number {
  'worklet';
  const from = nearestPage(swipe.start);
  let page = nearestPage(swipe.position);
  if (swipe.velocity < -FLICK) page = Math.ceil(swipe.position - 0.001);
  if (swipe.velocity > FLICK) page = Math.floor(swipe.position + 0.001);
  page = Math.min(from + 1, Math.max(from - 1, page));
  return Math.max(0, Math.min(page, Math.max(swipe.maxIndex, from), swipe.count - 1));
}

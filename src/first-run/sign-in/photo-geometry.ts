const DESIGN = { width: 900, height: 1600 };
const LEFT_SHARE = 0.3;

/** Size and place of the backdrop photo in a window: it covers both axes, and loses more on its right. */
export function backdropFrame(width: number, height: number) {
  const scale = Math.max(width / DESIGN.width, height / DESIGN.height);
  const photo = { width: DESIGN.width * scale, height: DESIGN.height * scale };
  return { ...photo, left: (width - photo.width) * LEFT_SHARE, top: (height - photo.height) / 2 };
}

/** The smallest scale of a drifting photo: it covers its frame wherever it goes. */
const DRIFT_OVERSCAN = 1.06;

/** Where a photo stands when a part of the cycle, from 0 to 1, has passed. */
export function driftAt(phase: number) {
  'worklet';
  const leg = phase < 0.5 ? 2 * phase : 2 - 2 * phase;
  const eased = 0.5 - 0.5 * Math.cos(Math.PI * leg);
  return { scale: DRIFT_OVERSCAN + 0.05 * eased, x: -9 + 18 * eased, y: 5 - 10 * eased };
}

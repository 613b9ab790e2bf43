/*
 * Checks the backdrop's arithmetic: the photo's frame in windows of different proportions, and the
 * drift over one cycle.
 */
import { backdropFrame, driftAt } from './photo-geometry';

// In the second row the scale is 900 / 1600 = 0.5625, so the photo is 506.25 wide and 0.3 of the
// surplus 106.25 lies to the left.
test.each([
  [400, 800, { width: 450, height: 800, left: -15, top: 0 }],
  [400, 900, { width: 506.25, height: 900, left: -31.875, top: 0 }],
  [540, 800, { width: 540, height: 960, left: 0, top: -80 }],
])('the backdrop covers a window of %i × %i', (width, height, frame) => {
  const place = backdropFrame(width, height);
  for (const [side, length] of Object.entries(frame)) expect(place[side as 'left']).toBeCloseTo(length);
});

test('a drifting photo never shows its edge, and its cycle has no jump', () => {
  expect(driftAt(0)).toEqual(driftAt(1));
  for (let phase = 0; phase <= 1; phase += 0.05) {
    // Phase 0 is the tightest: 0.06 × 320 / 2 = 9.6 against a shift of 9.
    const { scale, x, y } = driftAt(phase);
    // The narrowest phone: what the scale adds on each side is more than the photo moves.
    expect(((scale - 1) * 320) / 2).toBeGreaterThan(Math.abs(x));
    expect(((scale - 1) * 568) / 2).toBeGreaterThan(Math.abs(y));
  }
});

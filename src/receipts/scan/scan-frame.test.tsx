/*
 * Checks the geometry of the scanner with worked numbers: where the frame stands, which pixels of
 * a photo it holds, and how far the zoom goes.
 */
import { renderHook } from '@testing-library/react-native';
import { initialWindowMetrics } from 'react-native-safe-area-context';
import { clampZoom, frameCrop, frameIn, useFrame } from './scan-frame';

const WINDOW = { width: 400, height: 800 };
const NO_INSETS = { top: 0, bottom: 0 };

test('the frame stands between the buttons and the sheet', () => {
  // 76 above and 342 below leave a band of 382. Its width of 0.64 * 382 = 244.48 is less than 0.68
  // of the window, so the height decides. The larger window meets the cap of 320, the low one the
  // smallest band of 160.
  const frame = frameIn(WINDOW, NO_INSETS);
  expect(frame.w).toBeCloseTo(244.48);
  expect([frame.h, frame.y]).toEqual([382, 76]);
  expect(frame.x).toBeCloseTo(77.76);
  expect(frameIn({ width: 1200, height: 1600 }, NO_INSETS).w).toBe(320);
  expect(frameIn({ width: 400, height: 300 }, NO_INSETS).h).toBe(160);
});

test('the frame is measured by all that the camera’s picture fills, also under the system bars', async () => {
  const { width, height } = initialWindowMetrics!.frame;
  const { result } = await renderHook(useFrame);
  expect(result.current).toMatchObject({ width, height });
});

test('a photo is cut to the frame', () => {
  const frame = frameIn(WINDOW, NO_INSETS);
  const photo = { width: 3000, height: 4000 };
  // The photo is shown at 0.2, so 600 wide with 100 hanging over on each side. The left edge with
  // its margin is (77.76 - 9.78 + 100) / 0.2 = 839.9, rounded down to 839.
  expect(frameCrop(photo, WINDOW, frame)).toEqual({ originX: 839, originY: 303, width: 1322, height: 2064 });
  expect(frameCrop({ width: 0, height: 4000 }, WINDOW, frame)).toBeNull();
  // Taken on its side, it would lose both ends of the receipt.
  expect(frameCrop({ width: 4000, height: 3000 }, WINDOW, frame)).toBeNull();
  // This frame lies right of the window and of the photo, so nothing is left to cut.
  expect(frameCrop(photo, WINDOW, { x: 900, y: 0, w: 10, h: 10 })).toBeNull();
});

test('the zoom keeps to its range', () => {
  // The sum is slightly more than 0.3 in floating point; rounding to thousandths evens it out.
  expect([-1, 0.1 + 0.2, 0.7].map(clampZoom)).toEqual([0, 0.3, 0.5]);
});

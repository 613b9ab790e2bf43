/*
 * Checks the colour and offset arithmetic behind a band of tab fills and a rail of labels, without
 * rendering anything. Positions are fractional tab indexes, so 0.5 lies midway between the first
 * two tabs, and positions past either end give the value of that end.
 */
import { palette } from '@/ui/base/palette';
import { bandFillAt, bandInkAt, bandInkOf, bandRamp } from './band-rules';
import { railBadge, railCentres, railOffsetAt, railOffsets } from './rail-rules';

test.each([
  [palette.pine, 0],
  [palette.canvas, 1],
  ['#abc', 1],
  ['navy', 1],
])('text on %s', (fill, ink) => {
  expect(bandInkOf(fill)).toBe(ink);
});

test('the band passes through each tab’s fill, and stops at the ends', () => {
  const fills = [palette.pine, palette.saffron, palette.plum];
  const ramp = bandRamp(fills);
  // Eight steps lie between neighbouring fills: three fills make 2 × 8 + 1 = 17 entries.
  expect(ramp).toHaveLength(17);
  expect([ramp[0], ramp[8], ramp[16]]).toEqual(fills);
  const at = (position: number) => bandFillAt(position, ramp);
  expect(at(-0.2)).toBe(at(0));
  expect(at(10)).toBe(at(2));
  expect(at(0.5)).not.toBe(at(1));
  expect(bandFillAt(1, bandRamp([palette.pine]))).toBe(palette.pine);
  expect(bandFillAt(1, [])).toBe(palette.canvas);
  expect(bandInkAt(0.5, [0, 1, 2], [0, 1, 1])).toBe(0.5);
  expect(bandInkAt(9, [0, 1, 2], [0, 1, 0])).toBe(0);
});

test('the rail brings the label of each position to its middle', () => {
  const centres = railCentres([
    { x: 0, glyphX: 12, glyphWidth: 24 },
    { x: 100, glyphX: 12, glyphWidth: 40 },
  ]);
  const offsets = railOffsets(centres, 360);
  // Half the rail less the middle of the glyph: 180 − (0 + 12 + 12) = 156, and 180 − (100 + 12 +
  // 20) = 48.
  expect(offsets).toEqual([156, 48]);
  expect([-1, 0, 0.5, 1, 7].map((position) => railOffsetAt(position, offsets))).toEqual([
    156, 156, 102, 48, 48,
  ]);
  expect(railOffsetAt(1, [])).toBe(0);
});

test('badges', () => {
  expect([0, -1, 1.7, 99, 100].map(railBadge)).toEqual([null, null, '1', '99', '99+']);
});

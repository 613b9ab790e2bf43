/*
 * Checks the colour arithmetic against known values and runs the photo's colour on small made-up
 * pictures.
 */
import { contrast, deepen, deltaE, hslToHex, photoColour, photoLine } from './photo-colors';

/** A square picture whose pixels follow from their column. */
const picture = (side: number, pixel: (column: number) => number[]) =>
  Array.from({ length: side * side }, (_, index) => pixel(index % side)).flat();

test('contrast and distance span black and white', () => {
  expect(contrast('#ffffff', '#000000')).toBeCloseTo(21);
  expect(contrast('#F29F05', '#F29F05')).toBe(1);
  expect(deltaE('#FFFFFF', '#000000')).toBeCloseTo(100);
});

test('colours are darkened as little as the ground asks', () => {
  expect(deepen('#F29F05', '#FFFFFF', 3)).toBe('#CA8504');
  // Already readable on black, so it comes back unchanged but for the capitals.
  expect(deepen('#f29f05', '#000000', 3)).toBe('#F29F05');
  expect(photoLine('#FFE0B0', '#FFFFFF')).toBe('#D48100');
  // A photo's colour counts just in capitals, so the lower-case one gives null like a missing one.
  expect([photoLine('#ffe0b0', '#FFFFFF'), photoLine(null, '#FFFFFF')]).toEqual([null, null]);
  // A hue of -30 wraps round to 330.
  expect(hslToHex({ h: -30, s: 1, l: 0.5 })).toBe('#FF0080');
});

// Red and blue weigh the same in the half-and-half picture; red wins because the first of equal
// peaks is taken. The single pixel passes because the least weight asked for shrinks with the
// number of cells.
test.each([
  ['all red', 32, () => [255, 0, 0, 255], '#FF0000'],
  [
    'half red, half blue',
    32,
    (column: number) => (column < 16 ? [255, 0, 0, 255] : [0, 0, 255, 255]),
    '#FF0000',
  ],
  ['one green pixel', 1, () => [0, 128, 0, 255], '#008000'],
  ['grey', 32, () => [90, 90, 90, 255], null],
  ['transparent', 32, () => [255, 0, 0, 0], null],
  ['empty', 0, () => [], null],
])('the colour of a picture that is %s', (_, side, pixel, colour) => {
  expect(photoColour(picture(side, pixel), side, side)).toBe(colour);
});

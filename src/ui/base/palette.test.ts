/*
 * Pins the exact strings the colour helpers return, including for input they can't read, which
 * comes back untouched.
 */
import { alpha, blend, blendRich } from './palette';

test.each([
  ['#161718', 0.06, 'rgba(22, 23, 24, 0.06)'],
  [' #f29F05 ', 0.4, 'rgba(242, 159, 5, 0.4)'],
  ['161718', 0.5, '161718'],
  ['#FFF', 0.5, '#FFF'],
  ['rgba(1, 2, 3, 0.5)', 0.2, 'rgba(1, 2, 3, 0.5)'],
])('alpha of %s at %s', (color, opacity, expected) => {
  expect(alpha(color, opacity)).toBe(expected);
});

// Amounts outside 0 to 1 are clamped. Even at an end the result is written anew, in lower case and
// with a "#", whereas `blendRich` hands back the string it was given.
test.each([
  ['#F29F05', '#FFFFFF', 0.5, '#f9cf82'],
  ['#F29F05', '#FFFFFF', -1, '#f29f05'],
  ['f29f05', 'ffffff', 2, '#ffffff'],
  ['#FFF', '#000000', 0.5, '#FFF'],
  ['#161718', '#FFF', 0.5, '#161718'],
])('blend of %s and %s at %s', (a, b, t, expected) => {
  expect(blend(a, b, t)).toBe(expected);
});

test.each([
  ['#F29F05', '#FFFFFF', 0.5, '#fbd09d'],
  ['#F29F05', '#1E7A4C', 0.5, '#8c9518'],
  ['#F29F05', '#1E7A4C', 0, '#F29F05'],
  ['#F29F05', '#1E7A4C', 3, '#1E7A4C'],
  ['#F29F05', 'green', 0.5, '#F29F05'],
])('blendRich of %s and %s at %s', (a, b, t, expected) => {
  expect(blendRich(a, b, t)).toBe(expected);
});

// One hue lies just below 360 and the other just above 0, so their plain average would fall near
// 180.
test('hues on both sides of zero mix through red, not through cyan', () => {
  const mixed = blendRich('#E0409A', '#E05040', 0.5);
  const [red, green, blue] = [1, 3, 5].map((at) => Number.parseInt(mixed.slice(at, at + 2), 16));
  expect(red).toBeGreaterThan(200);
  expect(Math.max(green!, blue!)).toBeLessThan(130);
});

/*
 * Compares whole path strings, so a change of order, arm length or rounding shows.
 */
import { bracketPath } from './scan-brackets';

test('brackets run clockwise in a fixed order', () => {
  const frame = { x: 0, y: 0, w: 100, h: 60 };
  // Asked for last, `tl` still comes first, with the default arm of 30.
  expect(bracketPath(frame, 8, undefined, ['br', 'tl'])).toBe(
    'M 0 30 L 0 8 A 8 8 0 0 1 8 0 L 30 0 M 100 30 L 100 52 A 8 8 0 0 1 92 60 L 70 60',
  );
  expect(bracketPath({ ...frame, x: 10, y: 5 }, 8, 20, ['tr', 'bl'])).toBe(
    'M 90 5 L 102 5 A 8 8 0 0 1 110 13 L 110 25 M 30 65 L 18 65 A 8 8 0 0 1 10 57 L 10 45',
  );
  expect(bracketPath(frame, 8, 30, [])).toBe('');
});

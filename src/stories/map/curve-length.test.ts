/*
 * Pins curveLength's rounding up, where a flat 144 points give 145, and its 0 for a path without a
 * curve.
 */
import { curveLength } from './curve-length';

test.each([
  ['M104 40 C169.3 40 193 16.7 249.1 31.7', 148],
  ['M103.6 110.4 C169 110.4 192.9 63.3 249.1 48.3', 162],
  ['M104 115 C168.8 115 190.4 115 248 115', 145],
  ['M104 115 L248 115', 0],
])('the line "%s" is drawn over %i points', (d, length) => expect(curveLength(d)).toBe(length));

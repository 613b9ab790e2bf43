/*
 * Pins the wording of ageLabel where rounding decides it: 89 minutes read as 1 hour, 36 hours as 2
 * days, and a time still ahead as just now.
 */
import { ageLabel } from './sending-rules';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

test.each([
  [-5 * MINUTE, 'just now'],
  [1.5 * MINUTE, '2 min ago'],
  [89 * MINUTE, '1 hour ago'],
  [36 * HOUR, '2 days ago'],
])('a request sent %d ms ago reads "%s"', (age, label) => {
  expect(ageLabel(Date.now() - age)).toBe(label);
});

test('an old request shows its day, and one without a time nothing', () => {
  expect(ageLabel(Date.UTC(2025, 5, 15), Date.UTC(2025, 7, 15))).toContain('2025');
  expect([ageLabel(undefined), ageLabel(0)]).toEqual(['', '']);
});

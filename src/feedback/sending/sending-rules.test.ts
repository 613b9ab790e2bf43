import { ageLabel, shotResize } from './sending-rules';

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

test('only what is longer than 1600 pixels is made smaller, by its longer side', () => {
  expect([
    shotResize({ width: 4000, height: 3000 }),
    shotResize({ width: 1200, height: 2400 }),
    shotResize({ width: 1200, height: 1600 }),
    shotResize({}),
  ]).toEqual([{ width: 1600 }, { height: 1600 }, undefined, undefined]);
});

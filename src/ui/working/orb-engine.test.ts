/*
 * Checks the engine by its numbers: how many dots there are and where they may lie, the fixed list
 * of twists, and the cycle of mixing, undoing and resting.
 */
import { rubikFrame, rubikFrameState, rubikMaxRadius, rubikMoves, rubikTuning } from './orb-engine';

// A size of 20 gives 4 steps from pole to pole and a density of 12, so rings of 1, 8, 12, 8 and 1
// dots. 100 has no preset and falls back on that of 64.
test.each([
  [64, 138],
  [20, 30],
  [100, 138],
])('an orb of %i has %i dots, all inside its square', (size, count) => {
  const tuning = rubikTuning(size);
  const largest = rubikMaxRadius(size, tuning);
  for (const time of [0.6, 3.3, 9.1, 12.5]) {
    const dots = rubikFrame(size, time);
    expect(dots).toHaveLength(count);
    expect(dots.every(({ r }) => r > 0 && r <= largest)).toBe(true);
    // A dot's middle stays within 0.82 of half the side; the last digits leave room for rounding.
    expect(dots.every(({ x, y }) => Math.hypot(x - size / 2, y - size / 2) <= 0.41001 * size)).toBe(true);
  }
});

test('the twists are these, on every phone', () => {
  const names = rubikMoves(14).flatMap((value, i, all) =>
    i % 4 === 0 ? `${'xyz'[value]} ${all[i + 1]} ${all[i + 3]! > 0 ? '+' : '-'}` : [],
  );
  expect(names.join(', ')).toBe(
    'x 0.5 -, z -0.5 +, z -1 -, z -0.5 +, y -1 +, y -0.5 +, z 0.5 +, ' +
      'y 0 -, x -1 -, y 0.5 +, x 0 +, x 0.5 +, y -1 -, z 0 +',
  );
});

test('it mixes, undoes the last twist first, and rests whole', () => {
  const at = (time: number) => {
    const [, , , , active, ...amounts] = rubikFrameState(time, 14);
    return { active, turned: amounts.reduce((sum, amount) => sum + amount, 0) };
  };
  // 0.6 lies 0.18 into the second slot: the first twist counts 1, the second about 0.94.
  expect(at(0.6)).toEqual({ active: 1, turned: expect.closeTo(1.94, 2) });
  expect(at(14 * 0.42 - 0.01)).toEqual({ active: 13, turned: 14 });
  expect(at(15 * 0.42 - 0.01)).toEqual({ active: 13, turned: 13 });
  // The twists take 28 * 0.42 = 11.76 and the rest 1.2, so 12 is at rest, and -0.5 wraps round to
  // 12.46.
  expect(at(12)).toEqual({ active: -1, turned: 0 });
  expect(at(-0.5)).toEqual({ active: -1, turned: 0 });

  // At rest every dot lies where the lattice puts it, so that each ring is level again.
  const rings = new Set(rubikFrame(64, 12).map(({ y, z }) => Math.round(levelOf(y, z, 12) * 1000)));
  expect(rings.size).toBe(10);
});

/** The height on the sphere before the orb tilts towards the viewer. */
function levelOf(y: number, z: number, time: number): number {
  const tilt = 0.35 + 0.1 * Math.sin(0.9 * time);
  // Turns the view back by the tilt that the engine used at the same time.
  return ((32 - y) / (0.82 * 32)) * Math.cos(tilt) + z * Math.sin(tilt);
}

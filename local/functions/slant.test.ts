/*
 * Checks that the slant of a photo is found from the ends of its rows, and that a point is moved
 * by it. A row's slope is `fall + more * y`, with y counted from the middle of the photo.
 */
import { type Slant, slanted, slantOf } from './slant';

/** A row that stands so far below the middle of a photo. */
const rowAt = (y: number, { fall, more }: Slant) => {
  const half = ((fall + more * y) * 400) / 2;
  return [
    { x: -200, y: y - half },
    { x: 200, y: y + half },
  ] as const;
};

test('rows that run apart are level again, also where the photo lies on its side and one row was misread', () => {
  const slant = { fall: 0.02, more: 0.0001 };
  const rows = [-500, -300, -100, 100, 300, 500].map((y) => rowAt(y, slant));
  // This row drops 34 pixels over 400, a slope of 0.085 where the others suggest 0.02; the result
  // must hardly move.
  const misread = [rowAt(0, slant)[0], { x: 200, y: 30 }] as const;
  const found = slantOf([...rows, misread]);
  expect(found.fall).toBeCloseTo(slant.fall, 2);
  expect(found.more).toBeCloseTo(slant.more, 5);

  const [, end] = rowAt(300, slant);
  // At y 300 the slope is 0.02 + 0.03, so 200 to the right the row lies 10 lower, at 310.
  expect(slanted({ x: 200, y: 300 }, slant, 0)).toEqual(end);
  const onSide = slanted({ x: 300, y: -200 }, slant, Math.PI / 2);
  expect([onSide.x, onSide.y]).toEqual([expect.closeTo(end.y), expect.closeTo(-end.x)]);
});

test('too few rows tell nothing, and neither do rows that fall each in its own way', () => {
  const slant = { fall: 0.1, more: 0 };
  expect(slantOf([rowAt(0, slant)])).toEqual({ fall: 0, more: 0 });
  const level = [0.01, -0.008, 0.004, -0.01, 0.009, -0.003].map((fall, at) =>
    rowAt(100 * at, { fall, more: 0 }),
  );
  // Slopes of at most 0.01 with changing signs have to give exactly zero, not a small average.
  expect(slantOf(level)).toEqual({ fall: 0, more: 0 });
});

/*
 * Checks restingPlace with plain numbers: how a remembered spot is held between the lowest and
 * highest allowed place, and which side is used when there is no spot.
 */
import { restingPlace } from './resting-place';

const room = {
  screen: { width: 400, height: 800 },
  insets: { top: 30, bottom: 34 },
  launcher: { width: 120, height: 44 },
  lift: 'none',
  floor: 0,
} as const;

test('a low spot gives way to what stands in the corner, and is taken again on the next screen', () => {
  const spot = { side: 'left', fromBottom: 10 } as const;
  const bottoms = (['none', 'fab', 'button', 'none'] as const).map(
    (lift) => restingPlace({ ...room, lift }, spot, 'bottom-right').fromBottom,
  );
  // The page margin and the bottom inset give 20 + 34 = 54, which lifts the spot of 10. The fab
  // adds 68 and the button 64.
  expect(bottoms).toEqual([54, 122, 118, 54]);
  expect(restingPlace({ ...room, floor: 90 }, spot, 'bottom-right').fromBottom).toBe(102);
});

test('without a spot the service chooses the side; a screen without room keeps the launcher low', () => {
  expect(restingPlace(room, null, 'bottom-left')).toEqual({ x: 20, fromBottom: 54 });
  expect(restingPlace(room, null, 'bottom-right')).toEqual({ x: 260, fromBottom: 54 });
  const short = { ...room, screen: { width: 400, height: 150 } };
  // The highest place would be 150 - 30 - 20 - 44 - 56 = 0, below the lowest of 54, so the lowest
  // wins.
  expect(restingPlace(short, { side: 'right', fromBottom: 700 }, 'bottom-right').fromBottom).toBe(54);
});

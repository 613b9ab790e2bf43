/*
 * Checks the arithmetic of dragging and releasing with plain numbers, without gestures or
 * rendering.
 */
import { draggedTo, releasedTo } from './pager-rules';

/**
 * Begins on page 0 of 3 with page 1 as the furthest; a row overrides only what it names.
 */
const swipe = { start: 0, position: 0, velocity: 0, maxIndex: 1, count: 3 };

// For the flicks, 0.02 less the tolerance of 0.001 rounds up to 1, while 0.0005 falls below it and
// stays at 0.
test.each([
  ['a short slow swipe goes back', { position: 0.4 }, 0],
  ['a long slow one turns the page', { position: 0.6 }, 1],
  ['a flick turns it at once', { position: 0.02, velocity: -600 }, 1],
  ['a flick without any way does nothing', { position: 0.0005, velocity: -600 }, 0],
  ['a flick back returns', { position: 0.9, velocity: 600 }, 0],
  ['no swipe turns two pages', { position: 1.9, maxIndex: 2 }, 1],
  ['no swipe goes beyond the furthest page', { start: 1, position: 1.3, velocity: -900 }, 1],
  ['a page beyond it can be left', { start: 2, position: 1.4 }, 1],
  ['and stays when it is not', { start: 2, position: 2.2, velocity: -900 }, 2],
  ['nothing lies before the first page', { position: -0.3, velocity: 900 }, 0],
])('%s', (_, change, page) => {
  expect(releasedTo({ ...swipe, ...change })).toBe(page);
});

test('pages follow the finger, and at a third of its pace where they end', () => {
  expect(draggedTo(0.5, 0, 1)).toBe(0.5);
  expect(draggedTo(-0.3, 0, 1)).toBeCloseTo(-0.1);
  // The 0.6 beyond page 1 shrinks to 0.2.
  expect(draggedTo(1.6, 1, 1)).toBeCloseTo(1.2);
  // Starting on page 2 moves the limit there, so nothing is slowed.
  expect(draggedTo(1.6, 2, 1)).toBe(1.6);
});

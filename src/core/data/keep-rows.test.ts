/*
 * Loads a list twice, in another order, and checks that an unchanged row keeps its object while a
 * changed one brings its new content.
 */
import { createRowKeeper } from './keep-rows';

test('a row that is loaded again unchanged is the same object', () => {
  const keep = createRowKeeper<{ id: string; done: boolean }>();
  const first = keep([
    { id: 'milk', done: false },
    { id: 'bread', done: false },
  ]);
  const second = keep([
    { id: 'bread', done: false },
    { id: 'milk', done: true },
  ]);
  expect(second[0]).toBe(first[1]);
  expect(second[1]).toEqual({ id: 'milk', done: true });
});

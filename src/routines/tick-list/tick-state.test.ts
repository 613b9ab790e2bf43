/*
 * Checks the overlay, the write tokens and the timer map without any component. Where `toBe`
 * stands, identity is the point: items and lists that no tick touches must stay the same objects.
 */
import { createLatestWrites, createTimerMap, withOverlay, withoutOverlay, withTicks } from './tick-state';

test('a tick on its way shows on its own item alone', () => {
  const milk = { id: 'milk', done: false };
  const list = [milk, { id: 'bread', done: true }];
  const ticked = withOverlay(new Map(), 'milk', true);
  const shown = withTicks(list, ticked);
  expect(shown).toEqual([{ id: 'milk', done: true }, list[1]]);
  expect(shown[1]).toBe(list[1]);
  expect(milk.done).toBe(false);
  expect(withTicks(list, withOverlay(new Map(), 'soap', true))).toBe(list);
  expect(withoutOverlay(ticked, 'soap')).toBe(ticked);
  expect(withoutOverlay(ticked, 'milk').size).toBe(0);
});

test('only the latest write of an item counts, in whatever order the answers come', () => {
  const writes = createLatestWrites();
  // One counter serves all keys, so the second write of `a` gets 3 and not 2.
  expect(['a', 'b', 'a'].map(writes.begin)).toEqual([1, 2, 3]);
  // Finishing the outdated token 1 must leave token 3 standing.
  writes.finish('a', 1);
  expect([writes.isLatest('a', 1), writes.isLatest('a', 3), writes.isLatest('b', 2)]).toEqual([
    false,
    true,
    true,
  ]);
  writes.finish('a', 3);
  expect(writes.isLatest('a', 3)).toBe(false);
});

test('a timer that is started again runs once, counted from the second start', () => {
  jest.useFakeTimers();
  const timers = createTimerMap();
  const ran: string[] = [];
  const start = (key: string) => timers.start(key, () => ran.push(key), 650);
  start('a');
  start('gone');
  jest.advanceTimersByTime(100);
  start('a');
  timers.clear('gone');
  // Counted from the restart at 100 ms, 649 ms are one too few; the next one makes it 650.
  jest.advanceTimersByTime(649);
  expect([ran, timers.size]).toEqual([[], 1]);
  jest.advanceTimersByTime(1);
  start('left');
  timers.clearAll();
  jest.runAllTimers();
  expect([ran, timers.size]).toEqual([['a'], 0]);
  jest.useRealTimers();
});

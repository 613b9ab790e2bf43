/*
 * Checks the timing of counting figures, growing lists, staggered entrances and idle work on a
 * fake clock. Time stands still until a test moves it, so values partway through an animation can
 * be checked without real waiting.
 */
import { act, renderHook } from '@testing-library/react-native';
import { afterInteractions } from './after-interactions';
import { useCountUp } from './use-count-up';
import { useEntranceWindow } from './use-entrance-window';
import { useIncrementalCount } from './use-incremental-count';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * State set by timers is applied inside `act`, so `result.current` is up to date afterwards.
 */
const pass = (time: number) => act(async () => jest.advanceTimersByTime(time));

test('a figure counts from its last target, not from what it shows', async () => {
  const { result, rerender } = await renderHook(({ value }: { value: number }) => useCountUp(value, 280), {
    initialProps: { value: 10 },
  });
  expect(result.current).toBe(10);

  await rerender({ value: 20 });
  await pass(160);
  const midway = result.current;
  // After 160 of 280 ms more than 70% of the way is done, as the movement starts fast and settles
  // slowly.
  expect(midway).toBeGreaterThan(17);
  expect(midway).toBeLessThan(20);

  await rerender({ value: 30 });
  await pass(40);
  // The count towards 30 sets out from 20, though the figure hadn't got there yet; going on from
  // `midway` could show less than 20.
  expect(result.current).toBeGreaterThanOrEqual(20);
  await pass(400);
  expect(result.current).toBe(30);
});

test('without a duration the figure follows at once', async () => {
  const { result, rerender } = await renderHook(({ value }: { value: number }) => useCountUp(value, 0), {
    initialProps: { value: 10 },
  });
  await rerender({ value: 25 });
  expect(result.current).toBe(25);
});

test('a long list grows in steps, and starts over with a new key', async () => {
  const { result, rerender } = await renderHook(
    ({ key }: { key: string }) => useIncrementalCount(50, 20, 20, key),
    { initialProps: { key: 'open' } },
  );
  const counts = [result.current];
  for (let i = 0; i < 3; i++) {
    await pass(600);
    counts.push(result.current);
  }
  expect(counts[0]).toBe(20);
  expect(counts.at(-1)).toBe(50);
  // The steps go 20, 40, 50: the last is cut to the length of the list, and no other count may
  // show.
  expect(counts.every((count) => [20, 40, 50].includes(count))).toBe(true);

  await rerender({ key: 'shut' });
  expect(result.current).toBe(20);
});

test('items enter one after another in the first moments only', async () => {
  const { result } = await renderHook(() => useEntranceWindow(true));
  // Each place adds 30 ms up to the seventh, so item 20 waits 210 ms too.
  expect([0, 1, 7, 20].map(result.current)).toEqual([0, 30, 210, 210]);
  await pass(520);
  // Once the window has passed, null means the item is drawn in place.
  expect([0, 1, 7, 20].map(result.current)).toEqual([null, null, null, null]);
});

test('idle work runs once, at the latest after half a second, and not after cancel', () => {
  const work = jest.fn();
  const cancelIdleCallback = jest.fn();
  // This host calls back twice, and before it has even returned its handle, so only the guard in
  // `afterInteractions` keeps the work to one run.
  const requestIdleCallback = jest.fn((run: () => void) => {
    run();
    run();
    return 7;
  });
  afterInteractions(work, { requestIdleCallback, cancelIdleCallback }).cancel();
  expect(work).toHaveBeenCalledTimes(1);
  expect(requestIdleCallback).toHaveBeenCalledWith(expect.anything(), { timeout: 500 });
  expect(cancelIdleCallback).toHaveBeenCalledWith(7);

  // Without idle callbacks a timer is used. The first is cancelled, so the count goes from 1 to 2,
  // not 3.
  afterInteractions(work, {}).cancel();
  afterInteractions(work, {});
  expect(work).toHaveBeenCalledTimes(1);
  jest.runAllTimers();
  expect(work).toHaveBeenCalledTimes(2);
});

/*
 * Checks with fake timers that `useBeats` counts passed offsets and that a pause doesn't use up
 * time.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useBeats } from './timing';

/**
 * Kept outside the component because a new list on each render would restart the hook's effect.
 */
const OFFSETS = [150, 350, 550, 750, 1050];

beforeEach(() => void jest.useFakeTimers());
afterEach(() => void jest.useRealTimers());

test('a paused scene goes on with the time that was left', async () => {
  const scene = await renderHook(({ paused }: { paused: boolean }) => useBeats(OFFSETS, paused), {
    initialProps: { paused: false },
  });
  const after = async (ms: number) => {
    await act(async () => void jest.advanceTimersByTime(ms));
    return scene.result.current;
  };
  expect(scene.result.current).toBe(0);
  expect(await after(150)).toBe(1);
  expect(await after(200)).toBe(2);
  expect(await after(200)).toBe(3);
  // At 600 ms, 50 of the 200 before the next beat are used, so 150 remain after the pause.
  expect(await after(50)).toBe(3);
  await scene.rerender({ paused: true });
  expect(await after(10_000)).toBe(3);
  await scene.rerender({ paused: false });
  expect(await after(149)).toBe(3);
  expect(await after(1)).toBe(4);
  expect(await after(299)).toBe(4);
  expect(await after(1)).toBe(5);
  expect(await after(10_000)).toBe(5);
});

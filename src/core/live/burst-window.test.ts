import { createBurstWindow } from './burst-window';

test('events go out once it is quiet, and after a second in any case', () => {
  jest.useFakeTimers();
  const start = Date.now();
  const batches: { at: number; events: number[] }[] = [];
  const burst = createBurstWindow<number>((events) => batches.push({ at: Date.now() - start, events }));
  for (const at of [0, 200, 400, 600, 800, 1100, 1300]) {
    jest.advanceTimersByTime(at - (Date.now() - start));
    burst.push(at);
  }
  jest.advanceTimersByTime(1000);
  burst.push(9999);
  burst.cancel();
  jest.runAllTimers();
  expect(batches).toEqual([
    { at: 1000, events: [0, 200, 400, 600, 800] },
    { at: 1600, events: [1100, 1300] },
  ]);
  jest.useRealTimers();
});

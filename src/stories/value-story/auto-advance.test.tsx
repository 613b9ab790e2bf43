/*
 * Drives AutoAdvance with fake timers, so that minutes of holding cost no real time, and checks
 * when onOver is called across pauses and with a screen reader on.
 */
import { act, render } from '@testing-library/react-native';
import * as assisted from '@/platform/assisted';
import { AutoAdvance } from './auto-advance';

beforeEach(() => void jest.useFakeTimers());
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const pass = (time: number) => act(async () => void jest.advanceTimersByTime(time));

test('a held scene goes on with the time that was left, and never at the moment it is let go', async () => {
  const over = jest.fn();
  const scene = (paused: boolean) => <AutoAdvance ms={5000} paused={paused} onOver={over} />;
  const { rerender } = await render(scene(false));
  await pass(2000);
  await rerender(scene(true));
  await pass(60_000);
  await rerender(scene(false));
  await pass(2990);
  expect(over).not.toHaveBeenCalled();

  // By now 4990 of 5000 ms are used. The pause caps that at 98 %, 4900, so letting go starts a
  // timer of 100 ms: silent after 90, over after 10 more.
  await rerender(scene(true));
  await rerender(scene(false));
  await pass(90);
  expect(over).not.toHaveBeenCalled();
  await pass(10);
  expect(over).toHaveBeenCalledTimes(1);
});

test('with a screen reader, scenes wait for their listener', async () => {
  jest.spyOn(assisted, 'isAssisted').mockReturnValue(true);
  const over = jest.fn();
  await render(<AutoAdvance ms={5000} paused={false} onOver={over} />);
  await pass(60_000);
  expect(over).not.toHaveBeenCalled();
});

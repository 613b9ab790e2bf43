/*
 * Holds useSeen to exactly one call of mark, whether its function runs twice before the unmount or
 * never, when the unmount itself must mark.
 */
import { renderHook } from '@testing-library/react-native';
import { useSeen } from './use-seen';

test.each([
  ['closed twice by two quick taps', 2],
  ['taken away by another screen', 0],
])('an introduction that is %s is marked once', async (_, closes) => {
  const mark = jest.fn();
  const screen = await renderHook(() => useSeen(mark));
  for (let i = 0; i < closes; i++) screen.result.current();
  expect(mark).toHaveBeenCalledTimes(closes ? 1 : 0);
  await screen.unmount();
  expect(mark).toHaveBeenCalledTimes(1);
});

/*
 * Tries two hooks of the start, with the font and update modules replaced by mocks: whether the
 * fonts are done, and when updates are looked for. Fake timers and a captured app-state listener
 * let the second case wait and come back at will.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useFonts } from 'expo-font';
import { checkForUpdateAsync, fetchUpdateAsync } from 'expo-updates';
import { AppState } from 'react-native';
import { useInter } from './use-inter';
import { OTA_FIRST_CHECK_DELAY_MS, OTA_MIN_GAP_MS, useOtaUpdates } from './use-ota-updates';

jest.mock('expo-font', () => ({ useFonts: jest.fn() }));
jest.mock('expo-updates', () => ({
  isEnabled: true,
  checkForUpdateAsync: jest.fn(async () => ({ isAvailable: true })),
  fetchUpdateAsync: jest.fn(async () => {}),
}));

test.each([
  [[false, null], false],
  [[true, null], true],
  [[false, new Error('no font')], true],
] as const)('fonts %j', async (answer, done) => {
  // Spread into a new array, because the tuples from 'as const' are readonly.
  jest.mocked(useFonts).mockReturnValue([...answer]);
  expect((await renderHook(useInter)).result.current).toBe(done);
});

test('updates are looked for after the start and on later returns, not more often than the gap allows', async () => {
  jest.useFakeTimers();
  const listen = jest.spyOn(AppState, 'addEventListener').mockReturnValue({ remove: jest.fn() } as never);
  const app = await renderHook(useOtaUpdates);
  // Calls the listener that the hook registered first, as the platform would on a return to the
  // app.
  const comeBack = () => act(async () => listen.mock.calls[0]![1]('active'));
  const wait = (time: number) => act(async () => jest.advanceTimersByTime(time));
  expect(checkForUpdateAsync).not.toHaveBeenCalled();
  await wait(500);
  await wait(OTA_FIRST_CHECK_DELAY_MS);
  expect(checkForUpdateAsync).toHaveBeenCalledTimes(1);
  expect(fetchUpdateAsync).toHaveBeenCalledTimes(1);

  await comeBack();
  // No time has passed on the fake clock since the first check, so this return falls within the
  // gap.
  expect(checkForUpdateAsync).toHaveBeenCalledTimes(1);
  await wait(OTA_MIN_GAP_MS);
  jest.mocked(checkForUpdateAsync).mockRejectedValueOnce(new Error('offline'));
  await comeBack();
  await wait(OTA_MIN_GAP_MS);
  await comeBack();
  // The first check, the one that failed and one a gap later: a failure does not stop later
  // checks.
  expect(checkForUpdateAsync).toHaveBeenCalledTimes(3);
  await app.unmount();
  jest.useRealTimers();
});

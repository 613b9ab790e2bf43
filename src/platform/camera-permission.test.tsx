import { act, renderHook } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { useCameraPermissions } from './camera-permission';

let mockGranted = false;
jest.mock('expo-camera', () => {
  const { createPermissionHook } = jest.requireActual('expo-modules-core');
  const getMethod = async () => ({ granted: mockGranted, canAskAgain: false });
  return { useCameraPermissions: createPermissionHook({ getMethod, requestMethod: getMethod }) };
});

test('a camera that has been allowed in the phone’s settings can be used at once', async () => {
  const listen = jest.spyOn(AppState, 'addEventListener');
  const { result } = await renderHook(() => useCameraPermissions());
  expect(result.current[0]?.granted).toBe(false);
  mockGranted = true;
  await act(async () => listen.mock.lastCall![1]('active'));
  expect(result.current[0]?.granted).toBe(true);
});

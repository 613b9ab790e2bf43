/*
 * Calls the listener that an open layer registers, once with its screen in front and once without.
 */
import { renderHook } from '@testing-library/react-native';
import { useNavigation } from 'expo-router';
import { BackHandler } from 'react-native';
import { useLayer } from './layers';

test('the way back belongs to what is open on the screen in front', async () => {
  let inFront = true;
  const navigation = { isFocused: () => inFront };
  jest.mocked(useNavigation).mockReturnValue(navigation as ReturnType<typeof useNavigation>);
  const listen = jest.spyOn(BackHandler, 'addEventListener');
  const onBack = jest.fn();
  await renderHook(() => useLayer(true, onBack));
  // One listener serves both presses: it asks the navigation anew each time, so changing inFront
  // is enough.
  const goBack = listen.mock.lastCall![1];

  expect(goBack()).toBe(true);
  inFront = false;
  expect(goBack()).toBe(false);
  expect(onBack).toHaveBeenCalledTimes(1);
});

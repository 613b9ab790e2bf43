import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router, useNavigation } from 'expo-router';
import { useContext } from 'react';
import { Text } from 'react-native';
import { SheetPartBelow } from '@/ui/sheets/sheet-scroll';
import { TALL_SHEET } from './presentation';
import { ScreenFrame } from './screen-frame';

const PartBelow = () => <Text testID="below">{Math.round(useContext(SheetPartBelow))}</Text>;
const below = () => Number(screen.getByTestId('below').children[0]);

test('a half-high sheet knows how much of it nobody sees, and can be left by its grabber', async () => {
  let tell = (_event: object) => {};
  const addListener = jest.fn((_name, listener) => {
    tell = listener;
    return () => {};
  });
  jest.mocked(useNavigation).mockReturnValue({ addListener } as never);
  await render(
    <ScreenFrame presentation={TALL_SHEET}>
      <PartBelow />
    </ScreenFrame>,
  );
  expect(addListener).toHaveBeenCalledWith('sheetDetentChange', expect.any(Function));
  const frame = screen.getByRole('button', { name: 'Dismiss sheet' }).parent!;
  await fireEvent(frame, 'layout', { nativeEvent: { layout: { height: 800 } } });
  expect(below()).toBe(336);
  // Under the finger it is on its way only.
  await act(async () => tell({ data: { index: 1, stable: false } }));
  expect(below()).toBe(336);
  await act(async () => tell({ data: { index: 1, stable: true } }));
  expect(below()).toBe(0);

  await fireEvent.press(screen.getByRole('button', { name: 'Dismiss sheet' }));
  expect(router.back).toHaveBeenCalled();
});

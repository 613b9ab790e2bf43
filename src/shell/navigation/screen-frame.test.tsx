/*
 * Renders ScreenFrame on a mocked navigator and checks the two values it hands down by context:
 * how much of a sheet lies out of view, and whether a screen can still be seen behind others.
 * Small probe components print each value as text, so the tests can read it from the rendered
 * tree.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router, useNavigation } from 'expo-router';
import { useContext } from 'react';
import { Text } from 'react-native';
import { InSightContext } from '@/ui/base/in-front';
import { SheetPartBelow } from '@/ui/sheets/sheet-scroll';
import { PUSH_SCREEN, TALL_SHEET } from './presentation';
import { ScreenFrame } from './screen-frame';

/**
 * Jest lifts the mock factory above the imports and lets it use outer variables only if their
 * names start with "mock".
 */
const mockStack: string[] = [];
jest.mock('expo-router/react-navigation', () => ({
  NavigationRouteContext: require('react').createContext({ key: 'inbox' }),
  useNavigationState: (select: (state: object) => unknown) =>
    select({ routes: mockStack.map((name) => ({ key: name, name })), index: mockStack.length - 1 }),
}));

/**
 * Rounded because 1 - 0.58 has no exact binary form, so the product may be a hair off 336.
 */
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
  // The layout handler sits on the view around the grabber, hence the button's parent.
  const frame = screen.getByRole('button', { name: 'Dismiss sheet' }).parent!;
  await fireEvent(frame, 'layout', { nativeEvent: { layout: { height: 800 } } });
  // TALL_SHEET opens at 0.58, so 800 * (1 - 0.58) = 336 points are out of view.
  expect(below()).toBe(336);
  // Under the finger it is on its way only.
  await act(async () => tell({ data: { index: 1, stable: false } }));
  expect(below()).toBe(336);
  await act(async () => tell({ data: { index: 1, stable: true } }));
  expect(below()).toBe(0);

  await fireEvent.press(screen.getByRole('button', { name: 'Dismiss sheet' }));
  expect(router.back).toHaveBeenCalled();
});

const InSight = () => <Text>{useContext(InSightContext) ? 'in sight' : 'covered'}</Text>;

test.each([
  [['inbox'], 'in sight'],
  [['inbox', 'meal'], 'in sight'],
  [['inbox', 'meal', 'profile'], 'covered'],
  [['(tabs)'], 'covered'],
])('behind %s the inbox is %s', async (stack, seen) => {
  // Changed in place, since the mocked useNavigationState reads this same array. In the last case
  // 'inbox' is not in the stack at all, which counts as covered.
  mockStack.splice(0, Infinity, ...stack);
  await render(
    <ScreenFrame presentation={PUSH_SCREEN}>
      <InSight />
    </ScreenFrame>,
  );
  expect(screen.getByText(seen)).toBeOnTheScreen();
});

/*
 * Renders the menu with four options and walks it through opening, choosing and being hidden. The
 * checks rest on counting buttons and on the expanded state of the main one.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { makeMutable } from 'react-native-reanimated';
import { hapticSelect } from '@/platform/haptics';
import { GooeyPlusMenu } from '.';

jest.mock('@/platform/haptics');

test('the menu offers three choices, runs the one chosen, and closes when it is hidden', async () => {
  const chosen = jest.fn();
  const hidden = makeMutable(false);
  const options = ['One', 'Two', 'Three', 'Four'].map((label) => ({
    key: label,
    label,
    icon: () => null,
    onPress: () => chosen(label),
  }));
  await render(<GooeyPlusMenu label="Add" options={options} hidden={hidden} />);
  const button = screen.getByRole('button', { name: 'Add' });
  // Leaves out the main button, so a closed menu counts 0 and an open one 3 choices plus the
  // closing button, 4.
  const offered = () => screen.queryAllByRole('button').length - 1;
  expect(offered()).toBe(0);

  await fireEvent.press(button);
  expect(button).toBeExpanded();
  // With the way to close them.
  expect(offered()).toBe(4);
  await fireEvent.press(screen.getByRole('button', { name: 'Two' }));
  expect(chosen.mock.calls).toEqual([['Two']]);
  expect(button).toBeCollapsed();

  await fireEvent.press(button);
  await act(async () => {
    hidden.value = true;
  });
  await waitFor(() => expect(button).toBeCollapsed());
  // Three presses and one hiding came before this, yet only two ticks are expected.
  expect(hapticSelect).toHaveBeenCalledTimes(2);
});

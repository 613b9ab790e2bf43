/*
 * Tests the typed confirmation from the request through the screen to the answer. A request is
 * made first and pushes the route; the test then mounts the screen by hand, which picks the
 * waiting request up. The answer comes only when the screen unmounts, so tests unmount it
 * themselves.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { BackHandler } from 'react-native';
import { WordedError } from '@/core/problems';
import { requestConfirm, TypedConfirm } from '.';

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

test('leaving a house takes its name, and the answer waits for step and screen', async () => {
  const attempts: { succeed: () => void; fail: (error: Error) => void }[] = [];
  const run = jest.fn(() => new Promise<void>((succeed, fail) => void attempts.push({ succeed, fail })));
  const answers: boolean[] = [];
  requestConfirm('house.leave', { groupName: 'The Old Mill' }, { run }).then((yes) => answers.push(yes));
  expect(router.push).toHaveBeenCalledWith('/typed-confirm');
  // One typed request can wait at a time: the second gets a no and opens no screen.
  expect(await requestConfirm('account.delete')).toBe(false);
  expect(router.push).toHaveBeenCalledTimes(1);

  await render(<TypedConfirm />);
  const field = screen.getByLabelText('Type the house name to confirm');
  await fireEvent.changeText(field, 'the old');
  // The keyboard's own key is a second way to submit and must be held to the same match as the
  // button.
  await fireEvent(field, 'submitEditing');
  expect(screen.getByRole('button', { name: 'Leave house' })).toBeDisabled();
  expect(run).not.toHaveBeenCalled();

  // Case and extra spaces don't count: this still matches "The Old Mill".
  await fireEvent.changeText(field, ' the old  mill');
  // Spied on before the press, because the back handler is added when the step starts.
  const held = jest.spyOn(BackHandler, 'addEventListener');
  await press('Leave house');
  await fireEvent(field, 'submitEditing');
  expect(run).toHaveBeenCalledTimes(1);
  expect(screen.queryByRole('button', { name: 'Go back' })).toBeNull();
  // Returning true tells React Native that the back press has been dealt with, so the screen
  // stays.
  expect(held.mock.calls[0]![1]()).toBe(true);

  await act(async () => attempts[0]!.fail(new WordedError('No signal')));
  expect(screen.getByRole('alert')).toHaveTextContent('No signal');
  await press('Leave house');
  await act(async () => attempts[1]!.succeed());
  expect(router.back).toHaveBeenCalledTimes(1);
  // The step has succeeded and the screen was told to go back, yet the caller hears nothing before
  // the unmount.
  expect(answers).toEqual([]);
  await act(() => screen.unmount());
  expect(answers).toEqual([true]);
});

test('leaving the screen while its step runs answers no, once', async () => {
  let finish = () => {};
  const run = () =>
    new Promise<void>((resolve) => {
      finish = resolve;
    });
  const answer = requestConfirm('account.delete', {}, { run });
  await render(<TypedConfirm />);
  await fireEvent.changeText(screen.getByLabelText('Type DELETE to confirm'), 'delete');
  await press('Delete account');
  await screen.unmount();
  expect(await answer).toBe(false);
  jest.mocked(router.back).mockClear();
  // The step ends after its screen has gone. Going back now would close whatever screen the user
  // is on.
  await act(async () => finish());
  expect(router.back).not.toHaveBeenCalled();
});

test('opened without a question, the screen leads back', async () => {
  await render(<TypedConfirm />);
  expect(screen.getByText('Nothing to confirm.')).toBeTruthy();
  jest.mocked(router.back).mockClear();
  await press('Back');
  expect(router.back).toHaveBeenCalledTimes(1);
});

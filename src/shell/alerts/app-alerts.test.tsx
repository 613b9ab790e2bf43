/*
 * Tests the alert queue together with its provider and its sheet. The provider tests change the
 * mocked route segments and user, then rerender to let the provider notice. The sheet tests put
 * alerts into the store directly and mount the sheet without a provider. Time is faked throughout,
 * since callbacks and repeated openings wait on timers. The store outlives a single test, so it is
 * emptied after each.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router, useSegments } from 'expo-router';
import { Alert } from 'react-native';
import { sessionEnded } from '@/core/session/session-end';
import { enqueueAppAlert, finishAppAlert, getAppAlert, showHeadsUp, showProblem } from './alert-store';
import { AppAlertProvider } from './app-alert-provider';
import { AppAlertSheet } from './app-alert-sheet';

/**
 * Jest lifts `jest.mock` above the imports and lets its factory use outer variables only when
 * their names start with `mock`. The value is read at each `useSession` call, so a test changes
 * the user by assigning it and rerendering.
 */
let mockUserId: string | null = 'ada';
jest.mock('@/core/session/session-provider', () => ({
  useSession: () => ({ session: mockUserId && { user: { id: mockUserId } } }),
}));

beforeEach(() => {
  jest.useFakeTimers();
  jest.mocked(router.navigate).mockClear();
});
afterEach(() => {
  // Finishing an alert brings up the next, so this goes on until none is left. An alert left over
  // would stand in front of those of the next test.
  for (let left = getAppAlert(); left; left = getAppAlert()) finishAppAlert(left.id);
  jest.useRealTimers();
});

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const buttons = () => screen.getAllByRole('button').map((button) => button.props.accessibilityLabel);

test('alerts of the system and of the app wait for each other, and each opens the alert screen', async () => {
  // Any segment other than the alert screen's will do here: the provider then has to open that
  // screen itself.
  const segments = jest.mocked(useSegments).mockReturnValue(['(tabs)'] as never);
  const provider = await render(<AppAlertProvider>{null}</AppAlertProvider>);
  await act(async () => {
    // An empty button list still needs a way out, so the alert is expected to come with a single
    // OK.
    Alert.alert('One', 'first', []);
    showHeadsUp({ title: 'Two' });
  });
  expect(getAppAlert()).toMatchObject({ kind: 'plain', title: 'One', buttons: [{ text: 'OK' }] });
  expect(router.navigate).toHaveBeenCalledTimes(1);

  // From here on the alert screen counts as open, and the next alert must not navigate yet.
  segments.mockReturnValue(['app-alert'] as never);
  await provider.rerender(<AppAlertProvider>{null}</AppAlertProvider>);
  const first = getAppAlert()!.id;
  await act(async () => finishAppAlert(first));
  // Finishing the same id twice must not take the next alert with it. Ids count up by one, so the
  // one now in front is `first + 1`.
  finishAppAlert(first);
  expect(getAppAlert()).toMatchObject({ id: first + 1, title: 'Two' });
  expect(router.navigate).toHaveBeenCalledTimes(1);

  segments.mockReturnValue(['(tabs)'] as never);
  await provider.rerender(<AppAlertProvider>{null}</AppAlertProvider>);
  // The browser may still be on its way back from the first.
  expect(router.navigate).toHaveBeenCalledTimes(1);
  // Long enough for the delayed second opening, which the line above has shown not to happen at
  // once.
  await act(async () => jest.advanceTimersByTime(300));
  expect(jest.mocked(router.navigate).mock.calls).toEqual([['/app-alert'], ['/app-alert']]);
  await provider.unmount();
  Alert.alert('Not ours');
  expect(getAppAlert()!.title).toBe('Two');
});

test('what one user was to read is gone for the next, and so is what fails after signing out', async () => {
  const provider = await render(<AppAlertProvider>{null}</AppAlertProvider>);
  showProblem({ title: 'Couldn’t save' });
  showProblem({ title: 'Couldn’t send' });
  mockUserId = null;
  // Both waiting problems belong to the user who leaves, so neither may survive the end of the
  // session.
  await act(async () => sessionEnded());
  await provider.rerender(<AppAlertProvider>{null}</AppAlertProvider>);
  // Without a user an ordinary problem is dropped, even one that offers a retry. Only
  // `evenSignedOut` gets through, as the next one shows.
  showProblem({ title: 'Couldn’t change the house features', retry: () => {} });
  expect(getAppAlert()).toBeNull();
  showProblem({ title: 'Couldn’t sign you in', evenSignedOut: true });
  expect(getAppAlert()!.title).toBe('Couldn’t sign you in');
  await act(async () => sessionEnded());
  mockUserId = 'ben';
  await provider.rerender(<AppAlertProvider>{null}</AppAlertProvider>);
  expect(getAppAlert()).toBeNull();
  showProblem({ title: 'Couldn’t save' });
  expect(getAppAlert()!.title).toBe('Couldn’t save');
});

test('a problem keeps its technical words behind a link, and tries again once its sheet has closed', async () => {
  const retry = jest.fn();
  showProblem({
    title: 'Couldn’t save',
    error: new TypeError('Failed to fetch'),
    nothingChanged: true,
    retry,
  });
  await render(<AppAlertSheet />);
  // A failed fetch leaves open whether the request arrived, so the message says it may have been
  // saved although `nothingChanged` is set.
  screen.getByText('It may have been saved. Check your connection and try again.');
  expect(screen.queryByText('Failed to fetch')).toBeNull();
  await press('Show details');
  screen.getByText('Failed to fetch');
  expect(buttons()).toEqual(['Try again', 'Not now']);

  await press('Try again');
  expect(router.back).toHaveBeenCalled();
  expect(getAppAlert()).toBeNull();
  // The store is already empty, but the retry still waits for the sheet. The 260 ms advanced below
  // are exactly the sheet's closing time.
  expect(retry).not.toHaveBeenCalled();
  await act(async () => jest.advanceTimersByTime(260));
  expect(retry).toHaveBeenCalledTimes(1);
});

test.each(['Not now', 'Try again', null])(
  'what follows a problem runs after every answer but another try: %s',
  async (answer) => {
    const [retry, onDone] = [jest.fn(), jest.fn()];
    showProblem({ title: 'Couldn’t check', retry, onDone });
    const sheet = await render(<AppAlertSheet />);
    // `null` presses nothing, so the unmount below is the answer and counts as the last button.
    // After a real press, the same unmount must not answer again.
    if (answer) await press(answer);
    await sheet.unmount();
    await act(async () => jest.runAllTimers());
    // Another try gives 1 retry and 0 `onDone`; the two other answers give 0 and 1.
    const retries = answer === 'Try again' ? 1 : 0;
    expect([retry.mock.calls.length, onDone.mock.calls.length]).toEqual([retries, 1 - retries]);
  },
);

test('only a sheet that goes without an answer counts as dismissed', async () => {
  const [dismissed, answered] = [jest.fn(), jest.fn()];
  enqueueAppAlert('First', undefined, [{ text: 'Yes', onPress: answered }], { onDismiss: dismissed });
  enqueueAppAlert('Second', undefined, undefined, { onDismiss: dismissed });

  const first = await render(<AppAlertSheet />);
  await press('Yes');
  // The mocked router leaves the sheet mounted, so the button can be pressed again; the second
  // press must not count.
  await press('Yes');
  await first.unmount();
  await act(async () => jest.runAllTimers());
  expect(answered).toHaveBeenCalledTimes(1);
  expect(dismissed).not.toHaveBeenCalled();
  expect(getAppAlert()!.title).toBe('Second');

  const second = await render(<AppAlertSheet />);
  await second.unmount();
  // No timer is advanced here: `onDismiss` runs as the sheet unmounts, unlike a button's callback.
  expect(dismissed).toHaveBeenCalledTimes(1);
  expect(getAppAlert()).toBeNull();
});

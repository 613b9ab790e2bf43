/*
 * Works the sign-in page through its buttons, with the Google chooser, the backend client and the
 * alerts replaced by mocks. One test follows a press to the alert and through its retry, the other
 * looks at the words and the waiting state.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { askGoogle } from '@/platform/google-sign-in';
import { showProblem } from '@/shell/alerts';
import { SignInStep } from './sign-in-step';

jest.mock('@/platform/google-sign-in', () => ({ askGoogle: jest.fn() }));
// An empty client is enough: `signInWithGoogle` returns on a blocked or cancelled answer before it
// reaches `supabase`.
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/shell/alerts', () => ({ showProblem: jest.fn() }));

const chooser = jest.mocked(askGoogle);
/**
 * A function, so that the button is looked up anew after each change.
 */
const google = () => screen.getByRole('button', { name: 'Continue with Google' });

test('two quick taps open one chooser; a failure is told and can be tried again', async () => {
  // Holds the resolver of the latest chooser, so the test decides when it closes and with what.
  let answer = (_: Awaited<ReturnType<typeof askGoogle>>) => {};
  chooser.mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  await render(<SignInStep active />);
  await fireEvent.press(google());
  await fireEvent.press(google());
  expect(chooser).toHaveBeenCalledTimes(1);
  expect(google()).toBeDisabled();
  await act(async () => answer({ blocked: 'No Play services.' }));
  expect(google()).toBeEnabled();
  expect(showProblem).toHaveBeenCalledWith(
    expect.objectContaining({ title: 'Couldn’t sign you in', plain: 'No Play services.' }),
  );

  await act(async () => jest.mocked(showProblem).mock.calls[0]![0].retry!());
  expect(chooser).toHaveBeenCalledTimes(2);
  await act(async () => answer({ cancelled: true }));
  // Still the one call from before: cancelling is not told as a problem.
  expect(showProblem).toHaveBeenCalledTimes(1);
});

test('whoever returns is greeted as such, and whoever has signed in can’t do it twice', async () => {
  const words = { title: 'Join the trip', body: 'Sign in first.' };
  const { rerender } = await render(<SignInStep active words={words} />);
  expect(screen.getByRole('header', { name: 'Join the trip' })).toBeTruthy();
  // `words` is passed again to show that `returning` wins over it.
  await rerender(<SignInStep active returning settingUp words={words} />);
  expect(screen.getByRole('header', { name: 'Welcome back.' })).toBeTruthy();
  expect(screen.getByText('Setting you up…')).toBeTruthy();
  expect(screen.queryByRole('button')).toBeNull();
});

/*
 * Tests questions through a mounted screen host, from asking to the answer that the caller
 * receives. `Page` hands its `confirm` function out to the tests, and `ask` collects answers in an
 * array that stays empty for as long as the question is open. Some answers wait for sheets to
 * close, so tests call `settle` before they look.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useIsFocused } from 'expo-router';
import { Text } from 'react-native';
import { WordedError } from '@/core/problems';
import { ToastHost } from '@/shell/toasts/toast-host';
import { undoStore } from '@/ui/toasts';
import { type Confirm, ConfirmScreenHost, requestConfirm, runUndoable, useConfirm } from '.';

/**
 * Belongs to the `Page` rendered last, which matters once two screens are mounted.
 */
let confirm: Confirm;

function Page({ name = 'Expenses' }: { name?: string }) {
  confirm = useConfirm();
  return <Text>{name}</Text>;
}

const openPage = () =>
  render(
    <>
      <ConfirmScreenHost>
        <Page />
      </ConfirmScreenHost>
      <ToastHost />
    </>,
  );

/** Asks, and keeps what happened in order. */
async function ask(...question: Parameters<Confirm>) {
  const answers: boolean[] = [];
  // The answer isn't awaited, since it may need presses that come later. The returned array fills
  // in when it arrives.
  await act(async () => void confirm(...question).then((yes) => answers.push(yes)));
  return answers;
}

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
/**
 * Real time, not faked: a yes and the second way out are both held until the sheets are done.
 */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 5)));

test('a step runs inside its question, which stays until the step succeeds', async () => {
  await openPage();
  const attempts: { succeed: () => void; fail: (error: unknown) => void }[] = [];
  const run = () =>
    new Promise<void>((succeed, fail) => {
      // Keeps both ends of each promise, so a test decides when and how each attempt finishes.
      attempts.push({ succeed, fail });
    });
  const answers = await ask('auth.signOut', {}, { run });
  expect(screen.getByText('Sign out of Hovi?')).toBeTruthy();

  await press('Sign out');
  expect(screen.getByRole('button', { name: 'Sign out' })).toBeBusy();
  // While the step runs, neither button counts: no second attempt starts and Cancel doesn't close
  // the question.
  await press('Sign out');
  await press('Cancel');
  expect(attempts).toHaveLength(1);

  await act(async () => attempts[0]!.fail(new WordedError('The server is asleep.')));
  expect(screen.getByRole('alert')).toHaveTextContent('The server is asleep.');
  await press('Sign out');
  expect(screen.queryByRole('alert')).toBeNull();
  // Anything can be thrown, so a value that isn't an error falls back to the general words. A
  // failure is no answer either: the list stays empty and the question open.
  await act(async () => attempts[1]!.fail({ message: 'not an error' }));
  expect(screen.getByRole('alert')).toHaveTextContent('That didn’t work. Try again.');
  expect(answers).toEqual([]);

  await press('Sign out');
  await act(async () => attempts[2]!.succeed());
  await settle();
  expect(answers).toEqual([true]);
  expect(screen.queryByText('Sign out of Hovi?')).toBeNull();
});

test('a second question is answered with no and leaves the first as it is', async () => {
  await openPage();
  const first = await ask('trip.reopen');
  // The no comes at once, without a sheet of its own, because a desk holds one question at a time.
  expect(await ask('trip.leave')).toEqual([false]);
  expect(screen.getByText('Reopen this trip?')).toBeTruthy();
  await press('Reopen');
  await settle();
  expect(first).toEqual([true]);
});

test('only the dismiss button takes the second way out', async () => {
  await openPage();
  const onPress = jest.fn();
  const duplicate = { detail: 'Milk', amount: '$3.00', name: 'Bo' };
  const swiped = await ask('expense.duplicate', duplicate, { alt: { onPress } });
  // Stands for a swipe: the sheet reports that it has gone without any button being pressed.
  await act(() => screen.getByTestId('sheet').props.onDidDismiss());
  await settle();
  expect(swiped).toEqual([false]);
  expect(onPress).not.toHaveBeenCalled();

  const pressed = await ask('expense.duplicate', duplicate, { alt: { onPress } });
  // `alt` has no label here, so the button keeps the wording of the question itself.
  await press('See it');
  expect(pressed).toEqual([false]);
  // The caller already has its no; `onPress` follows only after the sheets, so that what it opens
  // doesn't meet a closing one.
  await settle();
  expect(onPress).toHaveBeenCalledTimes(1);
});

test('a question from outside shows on the screen in front, and goes with its screen', async () => {
  // No screen is mounted yet, so there is nowhere to ask and the answer is no.
  expect(await requestConfirm('trip.leave')).toBe(false);

  // The first host is drawn focused, the second not. The second opens later and stands last in the
  // list, so the question must find the front screen by focus and not by position.
  jest.mocked(useIsFocused).mockReturnValueOnce(true).mockReturnValue(false);
  const front = await openPage();
  const behind = await render(
    <ConfirmScreenHost>
      <Page name="Behind" />
    </ConfirmScreenHost>,
  );
  const answers: boolean[] = [];
  await act(async () => void requestConfirm('trip.leave').then((yes) => answers.push(yes)));
  expect(behind.queryByText('Leave this trip?')).toBeNull();
  expect(front.getByText('Leave this trip?')).toBeTruthy();

  await front.unmount();
  await settle();
  expect(answers).toEqual([false]);
  // `confirm` is now that of the page behind. This id is of the kind that can be undone, so it
  // answers yes without showing a question.
  expect(await confirm('meal.remove')).toBe(true);
  await behind.unmount();
  expect(await confirm('trip.leave')).toBe(false);
  // Put back, as the mocked focus would otherwise carry over into the next test.
  jest.mocked(useIsFocused).mockReturnValue(true);
});

test('an undoable step is done first and can then be taken back', async () => {
  await openPage();
  const ctx = { count: 0 };
  // Fills in the count while it runs. The toast must say 2 and not 0, which proves that its text
  // is made after the step.
  const clear = async () => {
    ctx.count = 2;
  };
  const undo = jest.fn(async () => {});
  await act(() => runUndoable('shopping.clearChecked', { do: clear, undo, ctx }));
  await press('2 ticked items cleared. Undo');
  expect(undo).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('2 ticked items cleared')).toBeNull();

  // A step that throws passes its error on and leaves no toast, as there is nothing to take back.
  const failing = runUndoable('meal.remove', { do: () => Promise.reject(new Error('offline')), undo });
  await expect(failing).rejects.toThrow('offline');
  expect(undoStore.current()).toBeNull();
});

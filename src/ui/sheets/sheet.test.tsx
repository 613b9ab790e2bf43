/*
 * Renders `Sheet` over a mocked native sheet and follows a closing from the press to the step that
 * waits for it. `Demo` clears its content and queues `next` in one go, while the mock withholds
 * the end of the dismissal until a test calls `mockGone`. Both the sheet and the steps use the
 * module's one shared tracker, so a test can queue a step of its own beside that of `Demo`.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Button, Sheet, Text } from '..';
import { afterSheets } from './sheet-tracker';

// Closing takes its time on a phone: the sheet has gone when the test says so.
let mockGone = () => {};
// Jest lifts this call above the imports, so the factory fetches its modules itself and reaches
// outside only for a name that begins with `mock`.
jest.mock('@lodev09/react-native-true-sheet', () => {
  const { Component, createElement } = jest.requireActual('react');
  const { View } = jest.requireActual('react-native');
  class TrueSheet extends Component<{ onDidDismiss: () => void; children: React.ReactNode }> {
    dismiss = () =>
      new Promise<void>((resolve) => {
        mockGone = resolve;
      });
    render() {
      const { onDidDismiss, children } = this.props;
      // As a prop of the view, the handler is found by `fireEvent` under the name `didDismiss`.
      return createElement(View, { testID: 'sheet', onDidDismiss }, children);
    }
  }
  return { TrueSheet };
});

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function Demo({ steps, stubborn = false }: { steps: string[]; stubborn?: boolean }) {
  const [friend, setFriend] = useState<string | null>('Priya');
  const close = () => {
    if (!stubborn) setFriend(null);
    afterSheets(() => steps.push('next'));
  };
  // `push` returns the new length, at least 1, so `close` runs after the note.
  return (
    <Sheet visible={friend !== null} onClose={() => steps.push('asked to close') && close()} title="Pay">
      <Text>to {friend}</Text>
      <Button title="Done" onPress={close} />
    </Sheet>
  );
}

test('a sheet keeps its content while it leaves, and the next step waits until it has gone', async () => {
  const steps: string[] = [];
  await render(<Demo steps={steps} />);

  await fireEvent.press(screen.getByRole('button', { name: 'Done' }));
  expect(screen.getByText('to Priya')).toBeOnTheScreen();
  expect(steps).toEqual([]);
  await act(async () => mockGone());
  expect(screen.queryByText('to Priya')).toBeNull();
  expect(steps).toEqual(['next']);
});

test('the next step finds no sheet on the screen, where it would hold the focus', async () => {
  await render(<Demo steps={[]} />);
  await fireEvent.press(screen.getByRole('button', { name: 'Done' }));
  const found = jest.fn(() => screen.queryByText('to Priya'));
  afterSheets(found);
  // `sheetGone` is called in an effect's cleanup, after the commit that takes the content away, so
  // `found` looks at a screen without it.
  await act(async () => mockGone());
  expect(found).toHaveReturnedWith(null);
});

test('a sheet that never reports its going is gone after 1200 ms', async () => {
  const steps: string[] = [];
  await render(<Demo steps={steps} />);
  await fireEvent.press(screen.getByRole('button', { name: 'Done' }));
  // Two waits of 1200 ms end here: the sheet's own and the tracker's.
  await act(async () => jest.advanceTimersByTime(1200));
  expect(screen.queryByText('to Priya')).toBeNull();
  expect(steps).toEqual(['next']);
});

test('the user sends it away; a caller that keeps it visible sees it again', async () => {
  const steps: string[] = [];
  await render(<Demo steps={steps} stubborn />);
  // `friend` stays set, so a new opening replaces the old one, whose cleanup releases `next`
  // before the new one is reported as shown.
  await fireEvent(screen.getByTestId('sheet'), 'didDismiss');
  expect(steps).toEqual(['asked to close', 'next']);
  expect(screen.getByText('to Priya')).toBeOnTheScreen();
});

/*
 * Drives the slide control through its accessibility action on fake timers, with no gesture
 * involved. Time is advanced to just before and just onto the delays of `useCommit`: 120 ms until
 * the commit and 500 ms until the reset.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SlideCommit } from '.';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const pass = (time: number) => act(async () => jest.advanceTimersByTime(time));
const control = () => screen.getByRole('button', { name: 'Slide to pay $5.00' });
const confirm = () => fireEvent(control(), 'accessibilityAction', { nativeEvent: { actionName: 'confirm' } });

test('a screen reader commits once, and again only when the work is over', async () => {
  const first = jest.fn();
  const latest = jest.fn();
  const slide = (onCommit: () => void, loading = false) => (
    <SlideCommit label="Slide to pay $5.00" onCommit={onCommit} loading={loading} />
  );
  await render(slide(first));
  await confirm();
  await confirm();
  // The callback is swapped during the delay: the timer must call the newest one, not the one
  // present at the confirm.
  await screen.rerender(slide(latest));
  await pass(119);
  expect(latest).not.toHaveBeenCalled();
  await pass(1);
  expect([first.mock.calls.length, latest.mock.calls.length]).toEqual([0, 1]);

  await screen.rerender(slide(latest, true));
  expect(control()).toBeDisabled();
  expect(control()).toBeBusy();
  // While loading, no reset timer runs, however long the work takes.
  await pass(5000);
  await screen.rerender(slide(latest));
  // One millisecond short of the reset, a confirm is still ignored; the next 120 ms pass the
  // reset, so the one after it counts.
  await pass(499);
  await confirm();
  await pass(120);
  expect(latest).toHaveBeenCalledTimes(1);
  await confirm();
  await pass(120);
  expect(latest).toHaveBeenCalledTimes(2);
});

test('a control that is disabled, or gone at once, commits nothing', async () => {
  const commit = jest.fn();
  await render(<SlideCommit label="Slide to pay $5.00" onCommit={commit} disabled />);
  await confirm();
  await pass(1000);
  await screen.rerender(<SlideCommit label="Slide to pay $5.00" onCommit={commit} />);
  await confirm();
  // Unmounting within the 120 ms clears the pending commit.
  await screen.unmount();
  await pass(1000);
  expect(commit).not.toHaveBeenCalled();
});

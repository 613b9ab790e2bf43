/*
 * Checks the arithmetic of a hold, then takes the control through a commit, its loading, its
 * success and a second commit. Timers are fake, so time passes only through `pass`.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { HoldCommit } from './hold-commit';
import { drainMs, holdMs, ticksCrossed } from './hold-commit-model';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const pass = (time: number) => act(async () => jest.advanceTimersByTime(time));
const control = () => screen.getByRole('button');
const activate = () =>
  fireEvent(control(), 'accessibilityAction', { nativeEvent: { actionName: 'activate' } });

test('what a hold needs, and what letting go costs', () => {
  // From 0.3 a hold lacks 0.7 of 1000 ms. Draining is 2.5 times as fast: from 0.9 it takes 900 /
  // 2.5 = 360.
  expect([holdMs(0), holdMs(0.3), drainMs(1), drainMs(0.9)]).toEqual([1000, 700, 400, 360]);
  // A mark counts when it is reached exactly, like 0.25; from 0.3 to 0.8 it is 0.5 and 0.75, and
  // on the way back none.
  const ticks = [
    ticksCrossed(0, 0.2),
    ticksCrossed(0.2, 0.25),
    ticksCrossed(0.3, 0.8),
    ticksCrossed(0.8, 0.3),
  ];
  expect(ticks).toEqual([0, 1, 2, 0]);
});

test('a step runs once per commit, and the control waits until it is over and tells only what has happened', async () => {
  const first = jest.fn();
  const latest = jest.fn();
  const hold = (onCommit: () => void, loading = false, done = false) => (
    <HoldCommit
      label="Hold to settle"
      doneLabel="Settled"
      icon="checkmark-done"
      onCommit={onCommit}
      loading={loading}
      done={done}
    />
  );
  await render(hold(first));
  // Two activations with no time between them must make one commit.
  await activate();
  await activate();
  expect(control()).toHaveAccessibleName('Hold to settle');
  // The callback changes while the commit is pending, and the newer one must be called.
  await screen.rerender(hold(latest));
  await pass(120);
  expect([first.mock.calls.length, latest.mock.calls.length]).toEqual([0, 1]);

  await screen.rerender(hold(latest, true));
  expect(control()).toBeBusy();
  await pass(5000);
  expect(control()).toHaveAccessibleName('Hold to settle');
  await screen.rerender(hold(latest, true, true));
  expect(control()).toHaveAccessibleName('Settled');
  await screen.rerender(hold(latest));
  await pass(500);
  expect(control()).toHaveAccessibleName('Hold to settle');
  await activate();
  await pass(120);
  expect(latest).toHaveBeenCalledTimes(2);
});

/*
 * Checks when a held delete runs, when it can still be stopped and whether its row stays hidden.
 * Fake timers drive the wait, which is the undo time plus 250 ms when no toast holds it up. The
 * held keys and the hidden set live in the module and outlast a test, so each test uses keys of
 * its own.
 */
import { act, renderHook } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { sheetGone, sheetShown } from '@/ui/sheets/sheet-tracker';
import { UNDO_MS, undoStore } from '@/ui/toasts';
import { cancelHeldDelete, holdDelete, isHeldDelete, useDeleted } from './held-deletes';

/**
 * The handler that held-deletes registered while being imported, picked as the latest
 * registration; calling it plays a change of the app's state.
 */
const [, leaveApp] = jest.mocked(AppState.addEventListener).mock.calls.at(-1)!;

/**
 * The async `act` also lets promises and state updates settle after the timers have fired.
 */
const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a delete waits until it can no longer be undone, and its row stays away for good', async () => {
  const { result } = await renderHook(useDeleted);
  const first = jest.fn(async () => {});
  const second = jest.fn(async () => {});
  await act(() => holdDelete('milk', first));
  await pass(UNDO_MS);
  await act(() => holdDelete('milk', second));
  // Holding the same key again drops the first timer and starts a full new wait, so the second is
  // due at exactly UNDO_MS + 250.
  await pass(UNDO_MS + 249);
  expect(second).not.toHaveBeenCalled();
  expect(isHeldDelete('milk')).toBe(true);
  await pass(1);
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);
  // Nothing is held once the delete has run, yet the key stays hidden in case an older list still
  // brings the row.
  expect([isHeldDelete('milk'), cancelHeldDelete('milk')]).toEqual([false, false]);
  expect(result.current.has('milk')).toBe(true);
});

test('a delete that is undone or fails gives its row back', async () => {
  const { result } = await renderHook(useDeleted);
  const run = jest.fn(() => Promise.reject(new Error('No network')));
  const onError = jest.fn();
  await act(() => holdDelete('undone', run, onError));
  await act(() => holdDelete('failing', run, onError));
  await pass(5900);
  await act(() => void expect(cancelHeldDelete('undone')).toBe(true));
  expect([result.current.has('undone'), result.current.has('failing')]).toEqual([false, true]);
  await pass(1000);
  expect(result.current.has('failing')).toBe(false);
  expect(run).toHaveBeenCalledTimes(1);
  expect(onError).toHaveBeenCalledTimes(1);
});

test('a delete whose toast lies under a sheet can be undone once that has closed', async () => {
  const run = jest.fn(async () => {});
  await act(() => holdDelete('covered', run));
  undoStore.show('“Covered” deleted', async () => cancelHeldDelete('covered'));
  sheetShown('menu');
  await pass(1.5 * UNDO_MS);
  sheetGone('menu');
  expect(run).not.toHaveBeenCalled();
  await pass(UNDO_MS);
  expect(undoStore.current()).toBeNull();
  expect(run).toHaveBeenCalledTimes(1);
});

test('a delete doesn’t wait for the toasts of later ones', async () => {
  const runs = [jest.fn(async () => {}), jest.fn(async () => {})];
  for (const [index, run] of runs.entries()) {
    await act(() => holdDelete(`item ${index}`, run));
    undoStore.show('Deleted', async () => cancelHeldDelete(`item ${index}`));
    await pass(UNDO_MS / 2);
  }
  // The first was held at 0 and the second at half of UNDO_MS. The clock now stands at UNDO_MS +
  // 250, when only the first is due.
  await pass(250);
  expect(runs.map((run) => run.mock.calls.length)).toEqual([1, 0]);
  await pass(UNDO_MS / 2);
  expect(runs.map((run) => run.mock.calls.length)).toEqual([1, 1]);
});

test('whoever leaves the app within the moment has deleted it all the same', async () => {
  const run = jest.fn(async () => {});
  await act(() => holdDelete('left', run));
  undoStore.show('“Left” deleted', async () => cancelHeldDelete('left'));
  // 'inactive' must not finish anything; only 'background' does.
  await act(async () => leaveApp('inactive'));
  expect(run).not.toHaveBeenCalled();
  await act(async () => leaveApp('background'));
  await pass(UNDO_MS + 250);
  expect(run).toHaveBeenCalledTimes(1);
  expect(undoStore.current()).toBeNull();
});

/*
 * Checks the undo store and the general toasts against a faked clock, so that times can be tested
 * to the millisecond. Each undo test makes a store of its own, whose numbers begin at 1. The
 * general toasts share one slot for the whole module, so their test takes the numbers from what
 * its listener heard.
 */
import { sheetGone, sheetShown } from '../sheets/sheet-tracker';
import { hideToast, notifySuccess, showToast, subscribeToast, type ToastRecord } from './toast-store';
import { createUndoStore, UNDO_MS, UNDO_NOTE_MS } from './undo-store';

/**
 * Jest lifts `jest.mock` above the imports and lets its factory use only outer variables whose
 * names begin with `mock`. The inner function reads the value at each call, so a test can switch
 * it.
 */
let mockAssisted = false;
jest.mock('@/platform/assisted', () => ({ isAssisted: () => mockAssisted }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function undoStore() {
  const store = createUndoStore();
  const seen: (string | null)[] = [];
  // A listener hears the present state at once, so `seen` begins with null.
  store.subscribe((toast) => seen.push(toast?.message ?? null));
  return { store, seen };
}

test('the second toast replaces the first, and has its full time', async () => {
  const { store, seen } = undoStore();
  const undoFirst = jest.fn();
  const first = store.show('Comment deleted', undoFirst);
  jest.advanceTimersByTime(UNDO_MS - 1);
  const second = store.show('Photo removed', async () => {});
  expect([first, second]).toEqual([1, 2]);

  // The first number is out of date, so neither call may touch the second toast or run the first
  // undo.
  store.dismiss(first);
  expect(await store.take(first)).toBe(false);
  expect(undoFirst).not.toHaveBeenCalled();
  jest.advanceTimersByTime(UNDO_MS - 1);
  expect(store.current()?.id).toBe(second);
  jest.advanceTimersByTime(1);
  expect(seen).toEqual([null, 'Comment deleted', 'Photo removed', null]);
});

test('whoever listens or goes by keyboard has twice the time to undo', () => {
  const { store } = undoStore();
  mockAssisted = true;
  const id = store.show('Comment deleted', async () => {});
  // The time is fixed when the toast is shown: switching back now doesn't shorten it, and leaves
  // the next tests as they were.
  mockAssisted = false;
  jest.advanceTimersByTime(2 * UNDO_MS - 1);
  expect(store.current()?.id).toBe(id);
  jest.advanceTimersByTime(1);
  expect(store.current()).toBeNull();
});

test('an undo waits for the sheet that lies over it', () => {
  const { store } = undoStore();
  const id = store.show('Comment deleted', async () => {});
  sheetShown('menu');
  // The timer runs out three times under the sheet and starts anew each time, so a full `UNDO_MS`
  // is left when the sheet goes.
  jest.advanceTimersByTime(3 * UNDO_MS);
  sheetGone('menu');
  expect(store.current()?.id).toBe(id);
  jest.advanceTimersByTime(UNDO_MS);
  expect(store.current()).toBeNull();
});

test('an undo runs once, after its toast has gone', async () => {
  const { store } = undoStore();
  // Were the toast still there, this expectation would throw, `take` would catch it, and the first
  // answer below would be false.
  const undo = jest.fn(async () => expect(store.current()).toBeNull());
  const id = store.show('Photo removed', undo);
  expect(await Promise.all([store.take(id), store.take(id)])).toEqual([true, false]);
  expect(undo).toHaveBeenCalledTimes(1);
});

test('an undo that fails can be tried again, also when another step has been done meanwhile', async () => {
  const { store } = undoStore();
  // Two tries fail; the third gets the mock's plain undefined and succeeds.
  const undo = jest
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockRejectedValueOnce(new Error('offline'));
  expect(await store.take(store.show('Expense deleted', undo))).toBe(false);
  expect(store.current()).toMatchObject({ message: 'Couldn’t undo that', failed: true });

  const undoNext = jest.fn();
  // The failed toast is still up, so it is set aside and comes back once this one is taken.
  const next = store.show('Photo removed', undoNext);
  expect(await store.take(next)).toBe(true);
  const again = store.take(store.current()!.id);
  // Shown before the second failure arrives, this step keeps the toast, and the failed undo queues
  // behind it.
  store.show('Comment deleted', undoNext);
  expect(await again).toBe(false);
  expect(store.current()?.message).toBe('Comment deleted');
  jest.advanceTimersByTime(UNDO_MS);
  expect(await store.take(store.current()!.id)).toBe(true);
  expect(undo).toHaveBeenCalledTimes(3);
  expect(store.current()).toBeNull();
});

test('a note goes soon, and nothing of a user stays for the next', async () => {
  const { store } = undoStore();
  store.note('Nothing to undo');
  jest.advanceTimersByTime(UNDO_NOTE_MS);
  expect(store.current()).toBeNull();

  // The undo is still under way when `clear` raises the session, so its failure brings up no
  // toast.
  const lost = store.take(store.show('Expense deleted', () => Promise.reject(new Error('offline'))));
  store.show('Comment deleted', async () => {});
  store.clear();
  expect(await lost).toBe(false);
  expect(store.current()).toBeNull();
});

test('a general toast stays until it is hidden itself', () => {
  const seen: (ToastRecord | null)[] = [];
  showToast('No signal', { label: 'Retry', onPress: () => {} });
  const leave = subscribeToast((toast) => seen.push(toast));
  const undo = jest.fn();
  notifySuccess({ title: 'Added', line: 'Split three ways', undo });
  // An old number: the newer toast stays and the listener hears nothing.
  hideToast(seen[0]!.id);
  expect(seen).toMatchObject([
    { message: 'No signal', action: { label: 'Retry' } },
    { message: 'Added', success: { line: 'Split three ways' }, action: { label: 'Undo', onPress: undo } },
  ]);
  hideToast(seen[1]!.id);
  notifySuccess({ title: 'Saved' });
  expect(seen.slice(2)).toEqual([null, expect.objectContaining({ message: 'Saved', action: undefined })]);
  leave();
  showToast('Nobody hears this');
  expect(seen).toHaveLength(4);
});

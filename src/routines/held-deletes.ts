import { AppState } from 'react-native';
import { createSharedValue } from '@/core/data/shared-value';
import { beforeSigningOut } from '@/core/session/session-end';
import { undoStore, undoTime } from '@/ui/toasts';
import { NO_IDS, withIds, withoutIds } from './id-set';

/** So long after its undo toast has gone. */
const AFTER_TOAST_MS = 250;

type Held = { timer: ReturnType<typeof setTimeout>; finish: () => Promise<void> };
const held = new Map<string, Held>();

/** Stays out of sight also while it is being deleted and afterwards: a list on its way may still hold it. */
const deleted = createSharedValue(NO_IDS);

/**
 * Deletes something once it can no longer be undone, also when the screen that asked for it has closed. Until then
 * `useDeleted` tells every list to leave it out; should the delete fail, it shows again.
 */
export function holdDelete(
  key: string,
  run: () => Promise<unknown>,
  onError?: (error: unknown) => void,
): void {
  clearTimeout(held.get(key)?.timer);
  const finish = async () => {
    clearTimeout(held.get(key)?.timer);
    held.delete(key);
    try {
      await run();
    } catch (error) {
      showAgain(key);
      onError?.(error);
    }
  };
  const wait = (time: number, next: () => void) => held.set(key, { timer: setTimeout(next, time), finish });
  wait(AFTER_TOAST_MS, () => {
    // Its own toast shows by now, and stays longer while a sheet lies over it. A later one holds nothing up.
    const own = undoStore.current()?.id;
    const end = () => {
      if (own && undoStore.current()?.id === own) wait(AFTER_TOAST_MS, end);
      else void finish();
    };
    wait(undoTime(), end);
  });
  deleted.set(withIds(deleted.get(), [key]));
}

const finishAll = () => Promise.all([...held.values()].map(({ finish }) => finish()));

/** Whoever signs out can undo nothing any more, and only they may delete it. */
beforeSigningOut(finishAll);

/** An app that is left may never come back to what it holds. */
AppState.addEventListener('change', (state) => {
  if (state !== 'background' || !held.size) return;
  const toast = undoStore.current();
  if (toast && !toast.failed) undoStore.dismiss(toast.id);
  void finishAll();
});

/** Answers whether there was still something to stop. */
export function cancelHeldDelete(key: string): boolean {
  clearTimeout(held.get(key)?.timer);
  if (!held.delete(key)) return false;
  showAgain(key);
  return true;
}

export const isHeldDelete = (key: string): boolean => held.has(key);

/** The keys of all that lists leave out. */
export const useDeleted = deleted.useValue;

function showAgain(key: string): void {
  deleted.set(withoutIds(deleted.get(), [key]));
}

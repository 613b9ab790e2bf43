import { createSharedValue } from '@/core/data/shared-value';
import { UNDO_MS } from '@/ui/interaction/toasts';
import { NO_IDS, withIds, withoutIds } from './id-set';

/** By then the undo toast has gone. */
const HOLD_MS = UNDO_MS + 250;

const timers = new Map<string, ReturnType<typeof setTimeout>>();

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
  clearTimeout(timers.get(key));
  const timer = setTimeout(() => {
    timers.delete(key);
    run().catch((error) => {
      showAgain(key);
      onError?.(error);
    });
  }, HOLD_MS);
  timers.set(key, timer);
  deleted.set(withIds(deleted.get(), [key]));
}

/** Answers whether there was still something to stop. */
export function cancelHeldDelete(key: string): boolean {
  clearTimeout(timers.get(key));
  if (!timers.delete(key)) return false;
  showAgain(key);
  return true;
}

export const isHeldDelete = (key: string): boolean => timers.has(key);

/** The keys of all that lists leave out. */
export const useDeleted = deleted.useValue;

function showAgain(key: string): void {
  deleted.set(withoutIds(deleted.get(), [key]));
}

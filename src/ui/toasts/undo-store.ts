import { isAssisted } from '@/platform/assisted';
import { realTimers, type Timer } from '@/platform/timers';
import { isAnySheetUp } from '../sheets/sheet-tracker';
import { createMessageSlot } from './message-slot';

/** How long a step can be undone. */
export const UNDO_MS = 6000;

/** The same for whoever is there now: by ear and by keyboard the way to the button is longer. */
export const undoTime = (): number => (isAssisted() ? 2 * UNDO_MS : UNDO_MS);

/** How long a note without a button stays. */
export const UNDO_NOTE_MS = 2500;

export type UndoToastRecord = {
  id: number;
  message: string;
  /** Takes the step back, or throws. A note has none. */
  undo?: () => Promise<unknown>;
  /** The undo has been tried in vain. */
  failed?: boolean;
};

/** The message after a step that can be undone: one at a time, and it goes by itself. */
export function createUndoStore(timers = realTimers) {
  const slot = createMessageSlot<UndoToastRecord>();
  let timer: Timer | null = null;
  /** Undos that failed, while another step has the toast: what they would bring back exists nowhere else. */
  let failed: Omit<UndoToastRecord, 'id'>[] = [];

  function stopTimer(): void {
    if (timer !== null) timers.clear(timer);
    timer = null;
  }

  function put(message: Omit<UndoToastRecord, 'id'>, time: number): number {
    stopTimer();
    const id = slot.put(message);
    // Under a sheet nobody can reach its button: then its time begins anew.
    const wait = () => {
      timer = timers.set(() => (message.undo && isAnySheetUp() ? wait() : dismiss(id)), time);
    };
    wait();
    return id;
  }

  function show(message: string, undo?: UndoToastRecord['undo']): number {
    const held = slot.current();
    if (held?.failed) failed.push(held);
    return put({ message, undo }, undoTime());
  }

  const note = (message: string) => put({ message }, UNDO_NOTE_MS);

  function dismiss(id: number): void {
    if (slot.current()?.id !== id) return;
    stopTimer();
    slot.remove(id);
    const next = failed.shift();
    if (next) put(next, undoTime());
  }

  /** Undoes the step of that toast; answers whether it is undone. After a failure it can be tried again. */
  async function take(id: number): Promise<boolean> {
    const toast = slot.current();
    if (toast?.id !== id || !toast.undo) return false;
    dismiss(id);
    const taken = session;
    try {
      await toast.undo();
      return true;
    } catch {
      if (taken !== session) return false;
      failed.push({ message: 'Couldn’t undo that', undo: toast.undo, failed: true });
      const current = slot.current();
      if (!current?.undo) {
        const next = failed.shift()!;
        put(next, undoTime());
      }
      return false;
    }
  }

  let session = 0;
  /** For another user: nothing of the last one's steps is left. */
  function clear(): void {
    session += 1;
    failed = [];
    const current = slot.current();
    if (current) dismiss(current.id);
  }

  return { show, note, dismiss, take, clear, current: slot.current, subscribe: slot.subscribe };
}

export const undoStore = createUndoStore();

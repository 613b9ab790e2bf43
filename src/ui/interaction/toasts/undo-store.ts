import { createMessageSlot } from './message-slot';

/** How long a step can be undone. */
export const UNDO_MS = 6000;

/** How long a note without a button stays. */
export const UNDO_NOTE_MS = 2500;

export type UndoToastRecord = {
  id: number;
  message: string;
  /** Takes the step back, or throws. A note has none. */
  undo?: () => Promise<unknown>;
};

type Timers<Handle> = {
  set: (action: () => void, delay: number) => Handle;
  clear: (handle: Handle) => void;
};

/** The message after a step that can be undone: one at a time, and it goes by itself. */
export function createUndoStore<Handle>(timers: Timers<Handle>) {
  const slot = createMessageSlot<UndoToastRecord>();
  let timer: { handle: Handle } | null = null;

  function stopTimer(): void {
    if (timer) timers.clear(timer.handle);
    timer = null;
  }

  function put(message: Omit<UndoToastRecord, 'id'>, time: number): number {
    stopTimer();
    const id = slot.put(message);
    timer = { handle: timers.set(() => dismiss(id), time) };
    return id;
  }

  const show = (message: string, undo?: UndoToastRecord['undo']) => put({ message, undo }, UNDO_MS);
  const note = (message: string) => put({ message }, UNDO_NOTE_MS);

  function dismiss(id: number): void {
    if (slot.current()?.id !== id) return;
    stopTimer();
    slot.remove(id);
  }

  /** Undoes the step of that toast; answers whether it is undone. */
  async function take(id: number): Promise<boolean> {
    const toast = slot.current();
    if (toast?.id !== id || !toast.undo) return false;
    dismiss(id);
    try {
      await toast.undo();
      return true;
    } catch {
      note('Couldn’t undo that');
      return false;
    }
  }

  return { show, note, dismiss, take, current: slot.current, subscribe: slot.subscribe };
}

export const undoStore = createUndoStore({
  set: (action, delay) => setTimeout(action, delay),
  // Browsers refuse their own function as a method of another object.
  clear: (timer) => clearTimeout(timer),
});

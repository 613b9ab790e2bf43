import { createMessageSlot } from './message-slot';

export type ToastRecord = {
  id: number;
  message: string;
  action?: { label: string; onPress: () => void };
  /** Present when the toast celebrates a step, with the second line if there is one. */
  success?: { line?: string };
};

/** The app's toasts. The shell draws them and decides how long they stay. */
const slot = createMessageSlot<ToastRecord>();

export function showToast(message: string, action?: ToastRecord['action']): void {
  slot.put({ message, action });
}

export function notifySuccess({
  title,
  line,
  undo,
}: {
  title: string;
  line?: string;
  undo?: () => void;
}): void {
  slot.put({ message: title, success: { line }, action: undo && { label: 'Undo', onPress: undo } });
}

/** For another user: nothing of the last one's steps is left. */
export function clearToast(): void {
  const current = slot.current();
  if (current) slot.remove(current.id);
}

export const hideToast = (id: number): void => void slot.remove(id);
export const subscribeToast = slot.subscribe;

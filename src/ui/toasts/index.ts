/** Passing messages: after a step that can be undone, and in general. */

export { ToastMotion } from './toast-motion';
export { useToastFloor, useToastRoom, useToastsAbove } from './toast-room';
export {
  clearToast,
  hideToast,
  notifySuccess,
  showToast,
  subscribeToast,
  type ToastRecord,
} from './toast-store';
export { createUndoStore, UNDO_MS, UNDO_NOTE_MS, type UndoToastRecord, undoStore } from './undo-store';
export { UndoToast } from './undo-toast';

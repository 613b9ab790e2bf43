/** Passing messages: after a step that can be undone, and in general. */

export { ToastMotion } from './toast-motion';
export { roomForField, useToastFloor, useToastRoom, useToastsAbove } from './toast-room';
export {
  clearToast,
  hideToast,
  notifySuccess,
  showToast,
  subscribeToast,
  type ToastRecord,
} from './toast-store';
export { UNDO_MS, undoStore, undoTime } from './undo-store';
export { UndoToast } from './undo-toast';

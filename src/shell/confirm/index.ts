/** Asking before a step, and taking one back. */
export { type Confirm, type ConfirmOptions, requestConfirm, useConfirm } from './confirm';
export { ConfirmScreenHost } from './confirm-screen-host';
export { runUndoable, useUndoable } from './run-undoable';
export { TypedConfirm } from './typed-confirm';

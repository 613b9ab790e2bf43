/** Asking before a step, and taking one back. */
export { type Confirm, requestConfirm, useConfirm } from './confirm';
export { ConfirmScreenHost } from './confirm-screen-host';
export { runUndoable } from './run-undoable';
export { TypedConfirm } from './typed-confirm';

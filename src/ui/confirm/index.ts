/** Questions before a step that can't be taken back lightly. Screens ask them through the shell. */
export { type ConfirmId, resolveConfirm, specOf, typedMatches, type UndoableId } from './catalogue';
export { ConfirmPanel } from './confirm-panel';
export { ConfirmSheet } from './confirm-sheet';
export type { ConfirmCard, ConfirmContext } from './entry';

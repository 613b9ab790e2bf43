/** Questions before a step that can't be taken back lightly. Screens ask them through the shell. */
export {
  CONFIRM,
  type ConfirmId,
  type ResolvedConfirm,
  resolveConfirm,
  specOf,
  typedMatches,
  type UndoableId,
} from './catalogue';
export { ConfirmPanel, type ConfirmPanelProps } from './confirm-panel';
export { ConfirmSheet } from './confirm-sheet';
export { DeleteCard } from './delete-card';
export type { ConfirmCard, ConfirmContext, ConfirmEntry } from './entry';

import { type ConfirmContext, resolveConfirm, type UndoableId } from '@/ui/confirm';
import { undoStore } from '@/ui/toasts';

type UndoableStep = {
  /** Answers "nothing" when there was nothing left to do, and so nothing to take back. */
  do: () => Promise<unknown>;
  undo: () => Promise<unknown>;
  /** For the toast's text; `do` may still fill it in. */
  ctx?: ConfirmContext;
};

/** Does a step without a question and offers to take it back. When the step throws, so does this. */
export async function runUndoable(id: UndoableId, step: UndoableStep): Promise<void> {
  if ((await step.do()) === 'nothing') return;
  undoStore.show(resolveConfirm(id, step.ctx).toast ?? 'Done', step.undo);
}

const undoable = { run: runUndoable };

export const useUndoable = () => undoable;

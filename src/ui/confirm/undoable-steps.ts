/*
 * Lists steps under dotted names, each built by `undoable` from the word for the action and a
 * toast text, which is either fixed or made from the name or count that the step hands in.
 */
import { plural } from '@/money/text';
import { undoable } from './entry';

/** Steps that are done without a question and can be taken back from a toast. */
export const undoableSteps = {
  'comment.delete': undoable({ action: 'Delete', toast: 'Comment deleted' }),
  'invite.cancel': undoable({
    action: 'Cancel invite',
    toast: ({ name }) => `Invite to ${name} cancelled`,
  }),
  'checklist.delete': undoable({ action: 'Delete', toast: ({ name }) => `“${name || 'Item'}” deleted` }),
  'checklist.photoDelete': undoable({ action: 'Remove', toast: 'Photo removed' }),
  'shopping.clearChecked': undoable({
    action: 'Clear',
    // The count and the singular noun go to `plural`, which settles the wording.
    toast: ({ count }) => `${plural(count, 'ticked item')} cleared`,
  }),
  'shopping.delete': undoable({ action: 'Delete', toast: ({ name }) => `“${name || 'Item'}” deleted` }),
  'meal.remove': undoable({ action: 'Clear', toast: 'Tonight’s meal cleared' }),
};

import type { Row } from '@/database';

export type { ExpenseSnapshot, HistoryChange } from '@/database';

/** One change of an expense. */
export type ExpenseHistoryRecord = Pick<
  Row<'expense_history'>,
  | 'id'
  | 'expense_id'
  | 'created_at'
  | 'kind'
  | 'actor_id'
  // Set when the actor had asked for the change and somebody agreed to it.
  | 'approved_by'
  // Of an older form: its values are texts for people.
  | 'legacy'
  | 'changes'
  | 'before'
  | 'after'
  // Photos that the changes name and that are gone from storage, and why.
  | 'photo_removed_paths'
  | 'photo_removed_reason'
>;

import type { Answer } from '@/core/backend/answers';
import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { insertOnce } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { rilvaWall } from '@/core/diagnostics/trail';
import { errorWords, worded } from '@/core/error-words';
import { discardPhotos } from '@/core/photos/discard-photos';
import { codeOf } from '@/core/problems';
import { notifyHouse } from '@/core/push/notify';
import type { ExpenseChange, ExpenseChangeMode, ExpenseProposal, Row } from '@/database';

export type { ExpenseChange };

/** A change that somebody asked for. */
export type ExpenseEditRecord = Pick<
  Row<'expense_edits'>,
  | 'id'
  | 'expense_id'
  | 'edited_by'
  | 'edited_at'
  // "expired": the expense was settled first.
  | 'status'
  // What it would change, as the backend found by trying: entries like those of the expense's history.
  | 'changes'
> & {
  /** To delete the expense, and not to change it. */
  deletes: boolean | null;
};

/** The columns of such a record. */
export const EDIT_COLUMNS =
  'id, expense_id, edited_by, edited_at, status, changes, deletes:proposal->delete' as const;

/** How a request was answered. */
export type ExpenseAnswer = Answer<'resolve_expense_edit'>;

/** Changes an expense at once; answers the change's id, or null when nothing was applied. */
export async function applyExpenseChange(expenseId: string, proposal: ExpenseChange): Promise<string | null> {
  const change = { p_expense: expenseId, p_proposal: proposal };
  const answer = await withWords(twice(() => ask('apply_expense_change', change)));
  const id = answer?.edit_id;
  if (!id) return null;
  dataChanged();
  notifyHouse({ event: 'expense.changed', id });
  if (proposal.patch.category) notifyHouse({ event: 'expense.category', id });
  return id;
}

export async function changeExpenseCategory(expenseId: string, category: string): Promise<string | null> {
  const answer = await withWords(
    twice(() =>
      ask('change_expense_category', {
        p_expense: expenseId,
        p_category: category,
      }),
    ),
  );
  const id = answer?.edit_id ?? null;
  if (id) notifyHouse({ event: 'expense.category', id });
  dataChanged();
  return id;
}

/**
 * Asks the owners of an expense for a change; answers the request's id. From one form the next request takes the place
 * of one whose answer got lost.
 */
export async function requestExpenseChange(
  expenseId: string,
  userId: string,
  proposal: ExpenseProposal,
  form?: object,
): Promise<string> {
  const request = { expense_id: expenseId, edited_by: userId, status: 'pending' as const, proposal };
  // Refused when it has been decided meanwhile.
  const writing = form && { form, takeBack: deleteRequest, nothingThere: 'WE001' };
  const { id } = await withWords(insertOnce('expense_edits', request, 'id', writing));
  notifyHouse({ event: 'edit.requested', id });
  dataChanged();
  return id;
}

export const requestExpenseDelete = (expenseId: string, userId: string) =>
  requestExpenseChange(expenseId, userId, { delete: true });

export async function resolveExpenseRequest(
  { id, changes }: Pick<ExpenseEditRecord, 'id'> & Partial<Pick<ExpenseEditRecord, 'changes'>>,
  approve: boolean,
): Promise<ExpenseAnswer> {
  const answer = await withWords(
    twice(() => ask('resolve_expense_edit', { p_edit: id, p_approve: approve, p_seen: changes })),
  );
  if (answer.already) return answer;
  dataChanged();
  if (answer.status === 'pending') return answer;
  discardPhotos('receipts', answer.cleanup ?? []);
  notifyHouse({ event: 'edit.resolved', id });
  if (approve && answer.action !== 'delete') notifyHouse({ event: 'expense.changed', id });
  return answer;
}

const deleteRequest = (id: string) =>
  twice(() => supabase.from('expense_edits').delete().eq('id', id).throwOnError());

/** The backend deletes the photo that came with it. */
export async function withdrawExpenseRequest(id: string): Promise<void> {
  await withWords(deleteRequest(id));
  dataChanged();
}

export async function setExpenseChangeMode(groupId: string, mode: ExpenseChangeMode): Promise<void> {
  await withWords(twice(() => ask('set_expense_change_mode', { p_group: groupId, p_mode: mode })));
  dataChanged();
}

const expenseErrorMessage = errorWords(
  { '42501': 'You can’t ask for a change to this expense any more.' },
  'Something went wrong.',
);

/** Refusals that a user runs into; the maker wants to know of them. */
const WALLS = [
  'WE002',
  'WE003',
  'WE005',
  'WE007',
  'WE009',
  'WE010',
  'WE012',
  'WE018',
  'WE019',
  'WP006',
  '42501',
];

/** The answer; a failure is thrown in words for people. */
const withWords = <Answer>(call: PromiseLike<Answer>) =>
  worded(call, (error) => {
    const sentence = expenseErrorMessage(error);
    if (WALLS.includes(codeOf(error))) rilvaWall(sentence);
    return sentence;
  });

import { allRows } from '@/core/backend/all-rows';
import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { insertOnce } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { worded } from '@/core/error-words';
import { notifyHouse } from '@/core/push/notify';
import type { GroupMemberRecord } from '@/core/records';
import type { Row } from '@/database';
import { cutText } from '@/money/text';
import { resolveMentions } from './mentions';

/** The longest message, in 16-bit units; longer ones are cut. */
export const COMMENT_MAX = 500;
const MESSAGES_MAX = 200;

/** A comment on an expense, or a message to the whole group. */
export type ExpenseCommentRecord = Pick<
  Row<'expense_comments'>,
  | 'id'
  | 'house_id'
  // Null for a message to the group.
  | 'expense_id'
  // What this replies to.
  | 'parent_id'
  | 'parent_deleted'
  | 'author_id'
  | 'body'
  // The accounts mentioned.
  | 'mentions'
  | 'created_at'
> & {
  /** The expense commented on; only where messages of a group are read. */
  expenses?: { description: string } | null;
};

const WITH_EXPENSE = '*, expenses(description)';

/** An expense's comments, the oldest first. */
export const fetchComments = (expenseId: string): Promise<ExpenseCommentRecord[]> =>
  allRows((from, to) =>
    supabase
      .from('expense_comments')
      .select('*')
      .eq('expense_id', expenseId)
      .order('created_at')
      .order('id')
      .range(from, to)
      .throwOnError(),
  );

/** The newest messages of a group and comments on its expenses, the oldest of them first. */
export async function fetchGroupMessages(
  groupId: string,
  { limit = MESSAGES_MAX }: { limit?: number } = {},
): Promise<ExpenseCommentRecord[]> {
  const { data } = await supabase
    .from('expense_comments')
    .select(WITH_EXPENSE)
    .eq('house_id', groupId)
    .order('created_at', { ascending: false })
    .limit(limit)
    .throwOnError();
  return data.reverse();
}

export async function fetchGroupMessage(id: string): Promise<ExpenseCommentRecord | null> {
  const { data } = await supabase
    .from('expense_comments')
    .select(WITH_EXPENSE)
    .eq('id', id)
    .maybeSingle()
    .throwOnError();
  return data;
}

type NewComment = {
  /** From those who keep it through all tries. */
  id?: string;
  groupId: string;
  expenseId?: string | null;
  parentId?: string | null;
  authorId: string;
  body: string;
  /** Those whom the text may mention. */
  members: GroupMemberRecord[];
};

/** Posts a comment or message. Fails with a sentence for the user, and the backend's code beside it. */
export async function postComment(comment: NewComment): Promise<ExpenseCommentRecord> {
  const body = cutText(comment.body.trim(), COMMENT_MAX);
  const posting = insertOnce('expense_comments', {
    ...(comment.id && { id: comment.id }),
    house_id: comment.groupId,
    expense_id: comment.expenseId ?? null,
    parent_id: comment.parentId ?? null,
    author_id: comment.authorId,
    body,
    mentions: resolveMentions(body, comment.members),
  });
  const posted = await worded(posting, 'Couldn’t send that comment.');
  notifyHouse({ event: 'comment.posted', id: posted.id });
  return posted;
}

/** Pins one message on top of the group's thread; null takes the pin away. Fails like `postComment`. */
export const setPinnedMessage = (groupId: string, messageId: string | null) =>
  worded(
    twice(() => ask('set_pinned_message', { p_group: groupId, p_message: messageId })),
    'Could not pin that.',
  );

export const deleteComment = (id: string) => twice(() => ask('soft_delete_comment', { p_comment: id }));

/** Brings a deleted comment back. */
export const restoreComment = (id: string) => twice(() => ask('restore_comment', { p_comment: id }));

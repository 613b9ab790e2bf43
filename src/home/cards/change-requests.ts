import { expenseApprovers, orList } from '@/core/expenses/change-rules';
import type { GroupMemberRecord } from '@/core/records';
import type { ChangeRequest } from '../home-data';

export type RequestLine = {
  id: string;
  text: string;
  /** The viewer decides about it; else they wait for others to. */
  isToReview: boolean;
  href: string;
};

type People = {
  viewerId: string;
  members: readonly GroupMemberRecord[];
  firstNameOf: (userId: string) => string;
};

/** The requests that the viewer answers, and those that they made. */
export function requestLines(
  requests: readonly ChangeRequest[],
  { viewerId, members, firstNameOf }: People,
): RequestLine[] {
  return requests.flatMap(({ id, expense_id, edited_by: author, deletes, expenses: expense }) => {
    const approvers = expenseApprovers(expense, members);
    const isToReview = approvers.includes(viewerId);
    if (!isToReview && author !== viewerId) return [];
    const subject = `“${expense.description}”`;
    const text = isToReview
      ? `${firstNameOf(author)} wants to ${deletes ? 'delete' : 'change'} ${subject}`
      : `${deletes ? 'Your request to delete' : 'Your change to'} ${subject} — waiting on ${orList(approvers.map(firstNameOf))}`;
    const href = `/expense/${expense_id}?edit=${id}&group=${expense.house_id}`;
    return [{ id, text, isToReview, href }];
  });
}

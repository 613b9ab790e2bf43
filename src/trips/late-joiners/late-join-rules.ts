import { andList } from '@/core/expenses/change-rules';
import { isPlaceholder } from '@/core/groups/members';
import type { ExpenseRecord, GroupMemberRecord } from '@/core/records';
import { toCents } from '@/money/money';
import type { NameOf } from '@/money/person-labels';
import type { LateJoinOutcome } from './late-join-data';

/** Somebody who joined late, with the expenses that they would share in. */
export type LateJoiner = { member: GroupMemberRecord; expenseIds: string[] };

/** Names a member's joining: who leaves and joins again is a new joiner. */
export const lateJoinKey = ({ user_id, joined_at }: Pick<GroupMemberRecord, 'user_id' | 'joined_at'>) =>
  `${user_id}@${joined_at}`;

/**
 * The open expenses that everybody shares but this member: who saved them did not know of the member yet, though a
 * phone may have stored some after the joining. Whoever has left keeps their share, and the rest is divided anew.
 */
export function lateJoinChanges(
  expenses: readonly ExpenseRecord[],
  member: GroupMemberRecord,
  activeIds: readonly string[],
): ExpenseRecord[] {
  if (member.left_at || isPlaceholder(member.profile)) return [];
  return expenses.filter((expense) => {
    const shares = expense.expense_splits ?? [];
    const present = shares.filter(({ user_id }) => activeIds.includes(user_id));
    const rest = present.reduce((sum, { amount }) => sum + toCents(amount), 0);
    return (
      !expense.settlement_id &&
      expense.split_mode === 'equal' &&
      !expense.expense_items?.length &&
      !shares.some(({ user_id }) => user_id === member.user_id) &&
      // A tiny amount has no cent for everybody, and what only people who have left share has nothing for anybody.
      rest > present.length
    );
  });
}

/** The earliest joiner first. */
export const lateJoiners = (
  members: readonly GroupMemberRecord[],
  expenses: readonly ExpenseRecord[],
  /** Whoever decides on an expense has been asked about this joiner already. */
  isAsked: (expenseId: string, userId: string) => boolean = () => false,
): LateJoiner[] => {
  const activeIds = members.filter(({ left_at }) => !left_at).map(({ user_id }) => user_id);
  return members
    .map((member) => {
      const open = expenses.filter(({ id }) => !isAsked(id, member.user_id));
      return { member, expenseIds: lateJoinChanges(open, member, activeIds).map(({ id }) => id) };
    })
    .filter(({ expenseIds }) => expenseIds.length > 0)
    .sort((a, b) => (a.member.joined_at < b.member.joined_at ? -1 : 1));
};

/** What the organiser is told; null when the expenses themselves say it all. */
export function lateJoinSummary(
  { added, asked, not_allowed }: LateJoinOutcome,
  name: string,
  nameOf: NameOf,
): string | null {
  if (!asked.length && !not_allowed) return null;
  return [
    added > 0 && `${name} is in ${added} of them now.`,
    asked.length > 0 && `Asked ${andList(asked.map(nameOf))} about the rest — theirs to approve.`,
    not_allowed > 0 &&
      `${not_allowed} can only be changed by whoever added or paid for ${not_allowed === 1 ? 'it' : 'them'}.`,
  ]
    .filter(Boolean)
    .join('\n');
}

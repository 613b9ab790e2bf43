import { isPlaceholder } from '@/core/groups/members';
import type { ExpenseRecord, GroupMemberRecord } from '@/core/records';
import { toCents } from '@/money/money';
import { equalSplit } from '@/money/split';

/** An expense that a late joiner would share in. */
export type LateJoinChange = {
  expense: ExpenseRecord;
  /** Those who share it now, then the joiner. */
  participants: string[];
  /** Cents by user id. */
  splits: ReadonlyMap<string, number>;
};

export type LateJoiner = { member: GroupMemberRecord; changes: LateJoinChange[] };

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
  activeIds?: readonly string[],
): LateJoinChange[] {
  if (member.left_at || isPlaceholder(member.profile)) return [];
  return expenses.flatMap((expense) => {
    const sharers = [...new Set((expense.expense_splits ?? []).map(({ user_id }) => user_id))];
    const counts =
      !expense.settlement_id &&
      expense.split_mode === 'equal' &&
      !expense.expense_items?.length &&
      sharers.length > 0 &&
      !sharers.includes(member.user_id);
    if (!counts) return [];
    const kept = new Map(
      (expense.expense_splits ?? [])
        .filter(({ user_id }) => activeIds && !activeIds.includes(user_id))
        .map(({ user_id, amount }) => [user_id, toCents(amount)]),
    );
    const rest = [...kept.values()].reduce((left, cents) => left - cents, toCents(expense.amount));
    const participants = [...sharers, member.user_id];
    const present = participants.filter((id) => !kept.has(id));
    // A tiny amount has no cent for everybody, and what only people who have left share has nothing for anybody.
    if (rest < present.length) return [];
    return [{ expense, participants, splits: new Map([...kept, ...equalSplit(rest, present)]) }];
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
      return { member, changes: lateJoinChanges(open, member, activeIds) };
    })
    .filter(({ changes }) => changes.length > 0)
    .sort((a, b) => (a.member.joined_at < b.member.joined_at ? -1 : 1));
};

import { supabase } from '@/core/backend/client';
import { narrowRows } from '@/core/backend/rows';
import { twice } from '@/core/backend/twice';
import {
  applyExpenseChange,
  type ExpenseChange,
  requestExpenseChange,
} from '@/core/expenses/change-requests';
import {
  andList,
  canChangeDirectly,
  expenseAccess,
  expenseApprovers,
  expenseChangeMode,
} from '@/core/expenses/change-rules';
import { failureWords, isRefusal } from '@/core/problems';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { toDollars } from '@/money/money';
import type { NameOf } from '@/money/person-labels';
import type { LateJoinChange, LateJoiner } from './late-join-rules';

type LateJoinOutcome = {
  added: number;
  /** Who was asked about the others. */
  asked: string[];
  notAllowed: number;
  /** One line for each change that failed. */
  failures: string[];
  /** Some of them for want of a connection: the offer stays. */
  again?: boolean;
};

/**
 * Takes the joiner into each expense, or asks those who decide on it. Goes on after a failure. Among so many steps one
 * often loses both its answers, and would be told of as failed though it was done: each is sent once more.
 */
export async function addLateJoiner(
  { changes }: LateJoiner,
  trip: GroupRecord,
  members: readonly GroupMemberRecord[],
  me: string,
): Promise<LateJoinOutcome> {
  const mode = expenseChangeMode(trip.settings);
  const outcome: LateJoinOutcome = { added: 0, asked: [], notAllowed: 0, failures: [] };
  for (const change of changes) {
    const { expense } = change;
    const access = expenseAccess(expense, me, members, mode);
    const proposal = proposalOf(change);
    try {
      if (canChangeDirectly(access)) {
        await twice(() => applyExpenseChange(expense.id, proposal));
        outcome.added += 1;
      } else if (access === 'request') {
        await twice(() => requestExpenseChange(expense.id, me, proposal));
        outcome.asked = [...new Set([...outcome.asked, ...expenseApprovers(expense, members)])];
      } else outcome.notAllowed += 1;
    } catch (error) {
      if (!isRefusal(error)) outcome.again = true;
      outcome.failures.push(`${expense.description}: ${failureWords(error, 'Couldn’t change it.')}`);
    }
  }
  return outcome;
}

/** Which joiners are asked about at which expense, as "expense joiner". */
export async function fetchAskedJoins(tripId: string): Promise<ReadonlySet<string>> {
  const { data } = await supabase
    .from('expense_edits')
    .select('expense_id, joiners:proposal->joiners')
    .eq('house_id', tripId)
    .eq('status', 'pending')
    .eq('proposal->>kind', 'late_join')
    .throwOnError();
  const requests = narrowRows<{ expense_id: string; joiners: string[] | null }>(data);
  return new Set(
    requests.flatMap(({ expense_id, joiners }) => (joiners ?? []).map((id) => `${expense_id} ${id}`)),
  );
}

const proposalOf = ({ participants, splits }: LateJoinChange): ExpenseChange => ({
  kind: 'late_join',
  patch: {},
  splits: participants
    .map((user_id) => ({ user_id, amount: toDollars(splits.get(user_id) ?? 0) }))
    .filter(({ amount }) => amount !== 0),
});

/** What the organiser is told; null when the expenses themselves say it all. */
export function lateJoinSummary(
  { added, asked, notAllowed, failures }: LateJoinOutcome,
  name: string,
  nameOf: NameOf,
): string | null {
  if (!asked.length && !notAllowed && !failures.length) return null;
  return [
    added > 0 && `${name} is in ${added} of them now.`,
    asked.length > 0 && `Asked ${andList(asked.map(nameOf))} about the rest — theirs to approve.`,
    notAllowed > 0 &&
      `${notAllowed} can only be changed by whoever added or paid for ${notAllowed === 1 ? 'it' : 'them'}.`,
    failures.length > 0 && `${failures.length} couldn’t be changed.`,
  ]
    .filter(Boolean)
    .join('\n');
}

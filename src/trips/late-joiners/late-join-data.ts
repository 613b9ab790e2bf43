import { allRows } from '@/core/backend/all-rows';
import type { Answer } from '@/core/backend/answers';
import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { notifyHouse } from '@/core/push/notify';
import type { Row } from '@/database';

/** Somebody who decides on an expense is asked whether a late joiner shares in it too, or has declined that. */
export type LateJoin = Pick<
  Row<'late_joins'>,
  'expense_id' | 'user_id' | 'approver' | 'asked_by' | 'declined'
>;

export type LateJoinOutcome = Answer<'add_late_joiner'>;

export const fetchLateJoins = (tripId: string): Promise<LateJoin[]> =>
  allRows((from, to) =>
    supabase
      .from('late_joins')
      .select('expense_id, user_id, approver, asked_by, declined')
      .eq('house_id', tripId)
      .order('expense_id')
      .order('user_id')
      .order('approver')
      .range(from, to)
      .throwOnError(),
  );

/** Takes the joiner into all of these expenses, or asks those who decide on them. */
export async function addLateJoiner(
  tripId: string,
  joinerId: string,
  expenseIds: string[],
): Promise<LateJoinOutcome> {
  const change = { p_group: tripId, p_joiner: joinerId, p_expenses: expenseIds };
  const outcome = await twice(() => ask('add_late_joiner', change));
  dataChanged();
  notifyHouse({ event: 'late_join.added', id: joinerId });
  if (outcome.asked.length) notifyHouse({ event: 'late_join.requested', id: joinerId });
  return outcome;
}

/** For all expenses that the user is asked about. */
export async function answerLateJoin(tripId: string, joinerId: string, approve: boolean): Promise<void> {
  const answer = { p_group: tripId, p_joiner: joinerId, p_approve: approve };
  // After a refusal too: it came too late.
  await twice(() => ask('answer_late_join', answer)).finally(dataChanged);
  notifyHouse({ event: 'late_join.answered', id: joinerId });
  if (approve) notifyHouse({ event: 'late_join.added', id: joinerId });
}

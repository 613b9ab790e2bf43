import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { failureWords } from '@/core/problems';
import { notifyHouse } from '@/core/push/notify';
import { todayStr } from '@/money/dates';

/** Reminds a member who owes money, once a day at most. */
export async function sendNudge(groupId: string, toUserId: string): Promise<{ id: string }> {
  const nudge = await ask('nudge', {
    p_group: groupId,
    p_to: toUserId,
    p_today: todayStr(),
  });
  notifyHouse({ event: 'nudge.sent', id: nudge.id });
  return nudge;
}

/** When the member was last reminded; null also when that cannot be read. */
export async function lastNudgeTo(groupId: string, userId: string): Promise<string | null> {
  const { data } = await supabase
    .from('nudges')
    .select('created_at')
    .eq('house_id', groupId)
    .eq('to_user', userId)
    .order('created_at', { ascending: false })
    .limit(1)
    .maybeSingle();
  return data?.created_at ?? null;
}

export const nudgeErrorMessage = (error: unknown) => failureWords(error, 'Could not send that.');

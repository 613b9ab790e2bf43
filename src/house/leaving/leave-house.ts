import { ask } from '@/core/backend/ask';
import { doneOnce } from '@/core/backend/lost-answers';
import { dataChanged } from '@/core/data/data-changed';
import { sendBeforeLeaving } from '@/core/expenses/offline-queue';
import { codeOf, failureWords, WordedError } from '@/core/problems';
import { myMembershipId, notifyHouse } from '@/core/push/notify';
import type { GroupRecord } from '@/core/records';
import { leaveBalanceCtx } from './leave-money';

const STILL_OWES = 'WH005';

/** Takes the user out of the house, and tells the others. Fails with a sentence for the user. */
export async function leaveHouse(
  { id, currency }: Pick<GroupRecord, 'id' | 'currency'>,
  userId: string,
): Promise<void> {
  await sendBeforeLeaving(userId, id);
  const membership = await myMembershipId(id, userId).catch(() => null);
  try {
    await doneOnce(`leave_house ${id} ${userId}`, ['42501'], () => ask('leave_house', { p_house: id }));
  } catch (error) {
    if (codeOf(error) !== STILL_OWES)
      throw new WordedError(failureWords(error, 'Could not leave. Try again.'), error);
    const { amount, flag } = await leaveBalanceCtx(id, currency, userId);
    const left = amount ? ` ${flag ? 'You owe' : 'You’re owed'} ${amount}.` : '';
    throw new WordedError(`Settle up before you leave.${left}`, error);
  }
  dataChanged();
  if (membership) notifyHouse({ event: 'member.left', id: membership });
}

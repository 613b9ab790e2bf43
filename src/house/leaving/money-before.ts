import { fetchGroup } from '@/core/groups/groups';
import { sentence } from '@/money/text';
import { fetchLeaveMoney, isSettled, owedLine } from './leave-money';

/**
 * What somebody who has just joined owes or is owed there already, since they came back, took a seat that had shared costs,
 * or were put on a bill at once; the empty text for nothing.
 */
export async function fetchMoneyBefore(groupId: string, userId: string): Promise<string> {
  const [group, money] = await Promise.all([fetchGroup(groupId), fetchLeaveMoney(groupId, userId)]);
  if (!group) throw new Error('Not in this group.');
  return isSettled(money)
    ? ''
    : `${owedLine(money, group.currency)} ${sentence(`That’s already open in ${group.name}`)}`;
}

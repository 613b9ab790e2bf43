import { router } from 'expo-router';
import { useState } from 'react';
import { worded } from '@/core/error-words';
import { sendBeforeLeaving } from '@/core/expenses/offline-queue';
import { clearHouseless, useHouseless } from '@/core/flags/houseless';
import {
  acceptHouseInvite,
  declineHouseInvite,
  houseInviteErrorMessage,
  type MyHouseInviteRow,
} from '@/core/invitations/group-invitations';
import { isFirstTripJoin, tripJoinedPath } from '@/core/invitations/joining';
import { presentHouse } from '@/core/session/account-data';
import { useSession } from '@/core/session/session-provider';
import { track } from '@/core/statistics/usage-statistics';
import { showProblem } from '@/shell/alerts';
import { useConfirm } from '@/shell/confirm';
import { openAlone, useInFront, useLeave } from '@/shell/navigation/leave';
import { showToast } from '@/ui/toasts';
import { leaveBalanceCtx } from '../leaving/leave-money';
import { fetchMoneyBefore } from '../leaving/money-before';

/** Accepting and declining invitations; a house takes the user out of the one where they live. */
export function useAnswerInvites(reload: () => Promise<void>) {
  const { session, house, refreshHouse } = useSession();
  const houseless = useHouseless();
  const confirm = useConfirm();
  const [acceptingId, setAcceptingId] = useState<string | null>(null);

  const leave = useLeave(house || houseless ? '/' : '/onboarding');
  const inFront = useInFront();

  async function finish({ house_id, house_type }: MyHouseInviteRow, firstTrip: boolean): Promise<void> {
    try {
      if (house_type === 'trip') track('trip_joined', { trip_id: house_id, via: 'invite' });
      else {
        track('house_joined', { house_id, via: 'invite' });
        await clearHouseless();
      }
      await refreshHouse();
      if (session) void tellMoneyBefore(house_id, session.user.id);
      if (!inFront()) return;
      if (firstTrip) router.replace(tripJoinedPath(house_id, true));
      else openAlone('/');
    } catch {
      if (inFront()) openAlone('/');
    }
  }

  async function accept(invite: MyHouseInviteRow): Promise<void> {
    if (acceptingId) return;
    const isTrip = invite.house_type === 'trip';
    setAcceptingId(invite.id);
    const from = isTrip || !session ? null : await presentHouse(session.user.id, house);
    if (from && session && from.id !== invite.house_id) {
      await moveIn(invite, from, session.user.id);
      return setAcceptingId(null);
    }
    const firstTrip = isTrip && isFirstTripJoin();
    try {
      await acceptHouseInvite(invite.id);
    } catch (error) {
      setAcceptingId(null);
      showProblem({
        title: `Couldn’t join ${invite.house_name || 'the house'}`,
        plain: houseInviteErrorMessage(error),
        error,
        ghost: 'page',
        retry: () => accept(invite),
      });
      return reload();
    }
    await finish(invite, await firstTrip);
    setAcceptingId(null);
  }

  async function moveIn(
    invite: MyHouseInviteRow,
    from: { id: string; name: string; currency: string },
    userId: string,
  ): Promise<void> {
    const money = await leaveBalanceCtx(from.id, from.currency, userId);
    const context = { groupName: from.name, detail: invite.house_name, ...money };
    const run = async () => {
      await sendBeforeLeaving(userId, from.id);
      await worded(acceptHouseInvite(invite.id), houseInviteErrorMessage);
    };
    if (await confirm('house.leaveForInvite', context, { run })) return finish(invite, false);
    // A try whose answer got lost may have moved them all the same.
    await Promise.all([reload(), refreshHouse()]);
  }

  async function decline(invite: MyHouseInviteRow, isLast: boolean): Promise<void> {
    const run = () => worded(declineHouseInvite(invite.id), houseInviteErrorMessage);
    if (!(await confirm('invite.decline', { name: invite.inviter_name ?? '' }, { run }))) return;
    if (isLast) leave();
    else await reload();
  }

  return { acceptingId, accept, decline, leave };
}

async function tellMoneyBefore(groupId: string, userId: string): Promise<void> {
  const line = await fetchMoneyBefore(groupId, userId).catch(() => '');
  if (line) showToast(line);
}

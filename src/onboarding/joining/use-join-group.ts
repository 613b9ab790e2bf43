import { useCallback } from 'react';
import { sendBeforeLeaving } from '@/core/expenses/offline-queue';
import { clearHouseless } from '@/core/flags/houseless';
import { holdHouseSetup, setJoinIntent } from '@/core/invitations/first-run';
import type { HouseInvitePreview } from '@/core/invitations/group-previews';
import {
  joinErrorMessage,
  redeemJoinCode,
  TRIP_JOIN_ERROR,
  tripJoinErrorMessage,
} from '@/core/invitations/joining';
import { codeOf, WordedError } from '@/core/problems';
import { notifyJoined } from '@/core/push/notify';
import { presentHouse } from '@/core/session/account-data';
import { useSession } from '@/core/session/session-provider';
import { track } from '@/core/statistics/usage-statistics';
import { leaveBalanceCtx } from '@/house';
import { useConfirm } from '@/shell/confirm';

export type JoinVia = 'code' | 'qr' | 'link';
type Joinable = Pick<HouseInvitePreview, 'house_id' | 'name' | 'group_type'>;

/** "already": on that trip. "cancelled": the user would rather stay in their present house. */
type JoinResult = 'joined' | 'already' | 'cancelled';

/**
 * Joins the house or trip of a code. Somebody who lives in another house is asked first, and types its name. Fails
 * with a sentence for the user.
 */
export function useJoinGroup(): (code: string, group: Joinable, via: JoinVia) => Promise<JoinResult> {
  const { session, house: knownHouse, refreshHouse } = useSession();
  const confirm = useConfirm();
  const userId = session?.user.id;
  return useCallback(
    async (code, group, via) => {
      const moves = group.group_type === 'house' && userId;
      const house = moves ? await presentHouse(userId, knownHouse) : knownHouse;
      if (!moves || !house || house.id === group.house_id) {
        // The news of the house may come before the screen that welcomes to it.
        if (moves && !house) holdHouseSetup(true);
        const result = await redeem(code, group).catch((error) => {
          holdHouseSetup(false);
          throw error;
        });
        if (result === 'joined') await recordJoin(group, via, userId);
        return result;
      }
      const moved = await confirm(
        'house.leaveToJoin',
        {
          groupName: house.name,
          detail: group.name,
          ...(await leaveBalanceCtx(house.id, house.currency, userId)),
        },
        {
          run: async () => {
            await sendBeforeLeaving(userId, house.id);
            await redeem(code, group);
          },
        },
      );
      if (!moved) {
        // A try whose answer got lost may have moved them all the same.
        void refreshHouse();
        return 'cancelled';
      }
      await recordJoin(group, via, userId).catch(() => {});
      return 'joined';
    },
    [userId, knownHouse, refreshHouse, confirm],
  );
}

async function redeem(code: string, { group_type }: Joinable): Promise<'joined' | 'already'> {
  const trip = group_type === 'trip';
  try {
    await redeemJoinCode(code, group_type);
    return 'joined';
  } catch (error) {
    if (trip && codeOf(error) === TRIP_JOIN_ERROR.ALREADY_MEMBER) return 'already';
    throw new WordedError(trip ? tripJoinErrorMessage(error) : joinErrorMessage(error), error);
  }
}

async function recordJoin({ house_id, group_type }: Joinable, via: JoinVia, userId?: string): Promise<void> {
  void setJoinIntent(false);
  if (group_type === 'trip') track('trip_joined', { trip_id: house_id, via });
  else {
    track('house_joined', { house_id, via });
    await clearHouseless();
  }
  if (userId) notifyJoined(house_id, userId);
}

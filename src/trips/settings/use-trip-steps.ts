/*
 * Provides removing a member, leaving a trip and deleting it, each behind a confirmation. The call
 * that does the work is handed to confirm as run, with its errors put into words by
 * tripErrorMessage. Removing somebody stays on the page and refreshes it, while leaving and
 * deleting go on to leaveAll once confirm gives a truthy answer.
 */
import { router, useNavigation } from 'expo-router';
import { worded } from '@/core/error-words';
import { memberPhoto } from '@/core/groups/member-faces';
import { myMembershipId, notifyHouse } from '@/core/push/notify';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { leaveBalanceCtx } from '@/house';
import { useConfirm } from '@/shell/confirm';
import { openAlone } from '@/shell/navigation/leave';
import { deleteTrip, leaveTrip } from '../model/trip-data';
import { tripErrorMessage, tripPlaceAndDates } from '../model/trip-rules';
import { memberName } from '../people';

/** The steps of the settings that are asked about first. */
export function useTripSteps(trip: GroupRecord, me: string, refresh: () => Promise<void>) {
  const confirm = useConfirm();
  const navigation = useNavigation();
  // With the tabs as the first route, dismissing everything ends up on them. Otherwise that would
  // end on the trip that was just left or deleted, so the root is opened instead.
  const leaveAll = () => {
    // Whoever came by a link has the trip itself as their first screen.
    if (navigation.getState()?.routes[0]?.name === '(tabs)') router.dismissAll();
    else openAlone('/');
  };
  return {
    async removeMember(member: GroupMemberRecord): Promise<void> {
      const { user_id: userId, profile } = member;
      const name = memberName(member);
      await confirm(
        'member.remove',
        {
          name: member.short_name || 'them',
          groupType: 'trip',
          card: {
            kind: 'line',
            title: name,
            caption: profile?.username ? `@${profile.username}` : undefined,
            person: { id: userId, name, imageUrl: memberPhoto(member) },
          },
        },
        {
          run: async () => {
            // Looked up before the member is taken out, while the membership is still there to be
            // found. Without an id the removal goes ahead and no notice is sent.
            const membership = await myMembershipId(trip.id, userId);
            await worded(leaveTrip(trip.id, userId), tripErrorMessage);
            // Comes after the removal, so one that throws sends no notice and skips the refresh.
            if (membership) notifyHouse({ event: 'member.removed', id: membership });
            await refresh();
          },
        },
      );
    },

    async leave(): Promise<void> {
      // The confirmation is given the balance, so it has to be there before the question is asked;
      // if loading it fails, nothing is asked and nobody leaves.
      const money = await leaveBalanceCtx(trip.id, trip.currency, me);
      if (await confirm('trip.leave', money, { run: () => worded(leaveTrip(trip.id), tripErrorMessage) }))
        leaveAll();
    },

    async remove(): Promise<void> {
      const card = {
        kind: 'line',
        icon: 'airplane-outline',
        title: trip.name,
        caption: tripPlaceAndDates(trip) || undefined,
      } as const;
      if (
        await confirm('trip.delete', { card }, { run: () => worded(deleteTrip(trip.id), tripErrorMessage) })
      )
        leaveAll();
    },
  };
}

import { useEffect } from 'react';
import { useFocusData } from '@/core/data/use-focus-data';
import { isFeatureOn } from '@/core/flags/house-features';
import { memberOf } from '@/core/groups/find-member';
import { isKindEnabled } from '@/core/push/notification-kinds';
import type { GroupRecord } from '@/core/records';
import { whenSessionEnds } from '@/core/session/session-end';
import { useActiveMembers } from '@/core/session/session-provider';
import { scheduleRosterReminders } from './duty-reminders';
import { fetchRosters, type RosterRecord } from './roster-data';

// Whoever holds the phone next has no part in them.
whenSessionEnds(() => void scheduleRosterReminders([], '', [], false).catch(() => {}));

/** Keeps the phone's reminders in step with the house's rosters, for as long as the screen in front asks for it. */
export function useDutyReminders(house: GroupRecord | null, userId: string): void {
  const members = useActiveMembers();
  const houseId = house?.id;
  const isOn = isFeatureOn(house, 'rosters');
  const { data: rosters } = useFocusData(
    async () => (houseId && isOn ? fetchRosters(houseId) : []),
    [houseId, isOn],
  );
  const prefs = memberOf(members, userId)?.notification_prefs;
  const enabled = isOn && isKindEnabled(prefs, 'roster');
  // As text, so that a reload which brings nothing new schedules nothing anew. Unknown rosters leave all as it is.
  const duties = rosters
    ? JSON.stringify({ rosters, memberIds: members.map(({ user_id }) => user_id) })
    : null;

  useEffect(() => {
    if (!duties) return;
    const known = JSON.parse(duties) as { rosters: RosterRecord[]; memberIds: string[] };
    // Nobody waits for them: the next visit tries again.
    scheduleRosterReminders(known.rosters, userId, known.memberIds, enabled).catch(() => {});
  }, [duties, userId, enabled]);
}

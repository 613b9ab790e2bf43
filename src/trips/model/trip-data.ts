import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { doneOnce, underKeptId } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { fetchGroup, type GroupChange, updateGroupSettings } from '@/core/groups/groups';
import { activeMembers, fetchGroupMembers } from '@/core/groups/members';
import { notifyHouse } from '@/core/push/notify';
import type { GroupRecord } from '@/core/records';
import { track } from '@/core/statistics/usage-statistics';
import type { TripCoverKey } from '@/ui/icons/cover-art';
import { reopenPlan } from './trip-rules';

export type NewTrip = {
  name: string;
  currency: string;
  startDate: string;
  endDate: string | null;
  destination: string | null;
  cover: TripCoverKey;
};

/** From one form the next trip takes the place of one whose answer got lost. */
export async function createTrip(userId: string, trip: NewTrip, form?: object): Promise<GroupRecord> {
  const facts = {
    p_name: trip.name,
    p_currency: trip.currency,
    p_start_date: trip.startDate,
    p_end_date: trip.endDate,
    p_destination: trip.destination,
    p_cover: trip.cover,
  };
  const writing = form && { form, takeBack, nothingThere: 'WT006' };
  // The backend answers the same trip again when only its first answer was lost.
  const create = (id: string) => twice(() => ask('create_trip', { ...facts, p_id: id }));
  const made = await underKeptId([userId, facts], create, writing);
  dataChanged();
  track('trip_created', { trip_id: made?.id ?? null });
  return made;
}

/** A trip that somebody has joined meanwhile stays. */
async function takeBack(tripId: string): Promise<void> {
  if (activeMembers(await fetchGroupMembers(tripId)).length < 2) await deleteTrip(tripId);
}

/** Settings replace the stored ones as a whole: hand on those that stay. */
export async function updateTrip(tripId: string, change: GroupChange): Promise<void> {
  await updateGroupSettings(tripId, change);
  dataChanged();
}

export async function endTrip(tripId: string): Promise<GroupRecord> {
  const trip = await twice(() => ask('end_trip', { p_group: tripId }));
  dataChanged();
  notifyHouse({ event: 'trip.ended', id: tripId });
  return trip;
}

async function reopenTrip(tripId: string): Promise<GroupRecord> {
  const trip = await twice(() => ask('reopen_trip', { p_group: tripId }));
  dataChanged();
  return trip;
}

/** Also gives a trip that ran out of days today as its last one. */
export async function reopenTripNow(trip: GroupRecord): Promise<void> {
  const { reopen, endDate } = reopenPlan(trip);
  if (reopen) await reopenTrip(trip.id);
  if (!endDate) return;
  // What others have changed since the trip was loaded stays.
  const { ended_at: _, ...settings } = ((await fetchGroup(trip.id)) ?? trip).settings;
  await updateTrip(trip.id, { settings: { ...settings, end_date: endDate } });
}

/** The user leaves; with a user id, the organiser takes that member out. */
export async function leaveTrip(tripId: string, userId: string | null = null): Promise<void> {
  await doneOnce(`leave_trip ${tripId} ${userId}`, ['WT006'], () =>
    ask('leave_trip', { p_group: tripId, p_user: userId }),
  );
  dataChanged();
}

export async function deleteTrip(tripId: string): Promise<void> {
  await doneOnce(`delete trip ${tripId}`, ['WT006'], () =>
    supabase.from('houses').delete().eq('id', tripId).throwOnError(),
  );
  dataChanged();
}

/** How many expenses the trip has; deleted ones don't count. */
export async function countTripExpenses(tripId: string): Promise<number> {
  const { count } = await supabase
    .from('expenses')
    .select('id', { count: 'exact', head: true })
    .eq('house_id', tripId)
    .throwOnError();
  return count ?? 0;
}

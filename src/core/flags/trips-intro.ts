import { supabase } from '@/core/backend/client';
import { currentUserId } from '@/core/backend/current-user';
import { fetchMyGroups } from '@/core/groups/groups';
import { updateProfile } from '@/core/people/profiles';
import type { ProfileRecord } from '@/core/records';

/** Whether the user has seen the introduction to trips; nobody and unknown count as seen. */
export async function fetchTripsIntroSeen(): Promise<boolean> {
  const userId = await currentUserId();
  if (!userId) return true;
  const { data } = await supabase
    .from('profiles')
    .select('trips_intro_seen')
    .eq('id', userId)
    .maybeSingle()
    .throwOnError();
  return data?.trips_intro_seen ?? true;
}

export async function markTripsIntroSeen(): Promise<void> {
  const userId = await currentUserId();
  if (userId) await updateProfile(userId, { trips_intro_seen: true });
}

/** What the session's profile says of it; null when it does not know. */
export const tripsIntroSeenFromProfile = (
  profile: Partial<Pick<ProfileRecord, 'id' | 'trips_intro_seen'>> | null | undefined,
  userId: string | null | undefined,
): boolean | null => (profile && profile.id === userId ? (profile.trips_intro_seen ?? null) : null);

/** The introduction opens by itself only for people who have not seen it and have no trips. */
export async function shouldShowTripsIntro(seen: boolean | null): Promise<boolean> {
  try {
    if (seen ?? (await fetchTripsIntroSeen())) return false;
    return (await fetchMyGroups('trip')).length === 0;
  } catch {
    return false;
  }
}

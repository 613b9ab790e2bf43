import { fetchMyGroups } from '@/core/groups/groups';
import type { ProfileRecord } from '@/core/records';
import { fetchIntroSeen, markIntroSeen } from './intro-seen';

export const fetchTripsIntroSeen = () => fetchIntroSeen('trips_intro_seen');
export const markTripsIntroSeen = () => markIntroSeen('trips_intro_seen');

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

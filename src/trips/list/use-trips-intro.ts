import { useNavigation, useRouter } from 'expo-router';
import { useEffect, useRef } from 'react';
import { shouldShowTripsIntro, tripsIntroSeenFromProfile } from '@/core/flags/trips-intro';
import { useSession } from '@/core/session/session-provider';

/** The users for whom this run has looked already. */
const asked = new Set<string>();

/** Opens the introduction by itself, at most once in a run, for users who have neither seen it nor any trip. */
export function useTripsIntro(): void {
  const { session, profile } = useSession();
  const userId = session?.user.id;
  const router = useRouter();
  const navigation = useNavigation();
  const latestProfile = useRef(profile);
  useEffect(() => {
    latestProfile.current = profile;
  });

  useEffect(() => {
    if (!userId || asked.has(userId)) return;
    asked.add(userId);
    let current = true;
    void shouldShowTripsIntro(tripsIntroSeenFromProfile(latestProfile.current, userId)).then((show) => {
      if (!show || !current) return;
      if (navigation.isFocused()) router.push('/trip-intro');
      else asked.delete(userId);
    });
    return () => {
      current = false;
    };
  }, [userId, router, navigation]);
}

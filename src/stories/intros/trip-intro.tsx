/*
 * Wires the trips story to the app: closing it records that it was seen, then moves on to the
 * chosen screen or back towards travel.
 */
import { useLocalSearchParams, useRouter } from 'expo-router';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { markTripsIntroSeen } from '@/core/flags/trips-intro';
import { useSession } from '@/core/session/session-provider';
import { goBackOr } from '@/shell/navigation/leave';
import { TripsIntro } from './trips/trips-intro';
import { useSeen } from './use-seen';

/** Comes before somebody's first trip, and can be looked at again from the settings. */
export function TripIntro() {
  const { replay } = useLocalSearchParams<{ replay?: string }>();
  const { patchProfile } = useSession();
  const router = useRouter();

  // A replay from the settings leaves the record alone. A failed save is swallowed, so it cannot
  // surface as an unhandled rejection.
  const markSeen = useSeen(() => {
    if (replay === '1') return;
    patchProfile({ trips_intro_seen: true });
    markTripsIntroSeen().catch(() => {});
  });
  const close = (destination?: 'new-trip' | 'join-trip') => {
    markSeen();
    // Replacing the route keeps the finished story out of the back history.
    if (destination) router.replace(`/${destination}`);
    else goBackOr('/travel');
  };

  return (
    <GestureHandlerRootView style={{ flex: 1 }}>
      <TripsIntro onClose={close} />
    </GestureHandlerRootView>
  );
}

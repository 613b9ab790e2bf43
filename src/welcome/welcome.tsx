import { useState } from 'react';
import { View } from 'react-native';
import { WHITE } from '@/first-run/story-kit';
import { TripInviteFlow, useParkedTrip } from '@/trips/invitation';
import { WelcomeFlow } from './welcome-flow';

/** The first screen of somebody without a session: their invitation to a trip, else the welcome flow. */
export function Welcome() {
  const parked = useParkedTrip({ enabled: true, signedIn: false });
  const [left, setLeft] = useState(false);
  if (parked.state === 'checking') return <View style={{ flex: 1, backgroundColor: WHITE }} />;
  if (parked.state === 'none' || left) return <WelcomeFlow />;
  return (
    <TripInviteFlow
      state={
        parked.state === 'trip'
          ? { kind: 'trip', ticket: parked.ticket }
          : { kind: 'dead', message: parked.message }
      }
      onSeeHovi={() => setLeft(true)}
    />
  );
}

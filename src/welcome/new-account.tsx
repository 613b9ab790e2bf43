import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, type LayoutChangeEvent, View } from 'react-native';
import { useSession } from '@/core/session/session-provider';
import { reportSignIn } from '@/core/session/sign-in-trace';
import { useFlow } from '@/first-run/flow';
import { PAGE } from '@/first-run/setup-chrome';
import { HouseSetup, leaveAccount } from '@/onboarding';
import { TripInviteSetup, useParkedTrip } from '@/trips/invitation';
import { colors } from '@/ui';

const LAYOUT_MS = 3000;

/** The first screen of an account that has yet to say who it is. */
export function NewAccount() {
  const { session, profile } = useSession();
  const [known] = useState(() => ({
    hasProfile: profile !== null,
    hasName: Boolean(profile?.name || session?.user.user_metadata.full_name),
  }));
  const laidOut = useRef(false);

  // Some phones once stayed blank here; these reports tell such a start from a good one.
  useEffect(() => {
    const timer = setTimeout(() => {
      if (!laidOut.current) reportSignIn('new-account: mounted, not laid out', known);
    }, LAYOUT_MS);
    return () => clearTimeout(timer);
  }, [known]);
  function reportLayout({ nativeEvent: { layout } }: LayoutChangeEvent): void {
    if (laidOut.current) return;
    laidOut.current = true;
    const size = { width: Math.round(layout.width), height: Math.round(layout.height) };
    reportSignIn('new-account: shown', { ...known, ...size });
  }

  return (
    <View onLayout={reportLayout} style={{ flex: 1, backgroundColor: PAGE }}>
      <FirstSteps />
    </View>
  );
}

/** A newcomer with a trip's invitation, or on a trip already, goes into the trip, all others to a house. */
function FirstSteps() {
  const { session, profile } = useSession();
  const { mode } = useFlow();
  // Whoever has joined a trip goes without a house. Read once: what this page writes must not change what it shows.
  const [onTrip] = useState(profile?.house_optional === true);
  const parked = useParkedTrip({
    enabled: mode === 'live',
    signedIn: true,
    me: session?.user.id ?? '',
    onTrip,
  });

  if (parked.state === 'checking') {
    return onTrip && <ActivityIndicator color={colors.accent} style={{ flex: 1 }} />;
  }
  if (parked.state === 'none') return <HouseSetup route="new-account" />;
  return (
    <TripInviteSetup
      code={parked.code}
      ticket={parked.state === 'trip' ? parked.ticket : null}
      dead={parked.state === 'dead' ? parked.message : null}
      onSignOut={() => void leaveAccount({ hasProfile: profile !== null })}
    />
  );
}

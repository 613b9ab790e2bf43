import { useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { useSession } from '@/core/session/session-provider';
import { reportSignIn } from '@/core/session/sign-in-trace';
import { PAGE } from '@/first-run/setup-chrome';
import { HouseSetup } from '@/onboarding/house-setup/house-setup';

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
      <HouseSetup route="new-account" />
    </View>
  );
}

import { useSegments } from 'expo-router';
import { type ReactNode, useEffect, useRef } from 'react';
import { ActivityIndicator, Keyboard, View } from 'react-native';
import { setCrashUser } from '@/core/crash-reports';
import { useOfflineQueue } from '@/core/expenses/use-offline-queue';
import { adoptDeviceFlag, clearHouseless, markHouseless, useHouseless } from '@/core/flags/houseless';
import { usePreAuthTourSeen } from '@/core/flags/pre-auth-tour';
import {
  AUTH_ROUTES,
  type GateState,
  type GateTrace,
  gateRedirect,
  gateTrace,
  signedInOnAuthScreen,
} from '@/core/gate/gate-rules';
import { useHouseSetupHeld } from '@/core/invitations/first-run';
import { needsUsernamePrompt } from '@/core/people/usernames';
import { usePushRegistration } from '@/core/push/use-push-registration';
import { useSession } from '@/core/session/session-provider';
import { reportSignIn, traceSignIn } from '@/core/session/sign-in-trace';
import { setAnalyticsUser, trackScreen } from '@/core/statistics/usage-statistics';
import { openAlone } from '@/shell/navigation/leave';
import { hideSplash } from '@/shell/start/splash';
import { Button, colors, OfflineNotice, PAGE_PAD, space, Text } from '@/ui';
import { useInterruptedSave } from './use-interrupted-save';
import { useLoggedTwice } from './use-logged-twice';
import { useParkedInvitations } from './use-parked-invitations';

const SIGN_IN_WATCHDOG_MS = 8000;

/** Leads everybody to the right first screen, and draws the app once it knows who is there. */
export function Gate({ children }: { children: ReactNode }) {
  const { session, profile, house, loading, loadedFor, loadFailed, loadRefused, retryLoad } = useSession();
  const segments: readonly string[] = useSegments();
  const tourSeen = usePreAuthTourSeen();
  const houseless = useHouseless();
  const houseSetup = useHouseSetupHeld();

  const userId = session?.user.id ?? null;
  const signedIn = userId !== null;
  const hasHouse = house !== null;
  const accountLoaded = signedIn && loadedFor === userId;
  const loadUnknown = accountLoaded && loadFailed;
  const usernameOwed = needsUsernamePrompt(profile);
  const onboardingSeen = profile?.onboarding_seen === true;
  const ready = !loading && (signedIn || tourSeen !== null);
  const [root, second] = segments;
  const tab = root === '(tabs)' ? second : undefined;

  useOfflineQueue();
  useInterruptedSave(userId);
  useLoggedTwice();
  usePushRegistration();

  useEffect(() => {
    setCrashUser(userId);
    setAnalyticsUser(userId);
  }, [userId]);

  const screen = segments.join('/');
  useEffect(() => trackScreen(screen ? screen.split('/') : []), [screen]);

  const invitations = useParkedInvitations({
    userId,
    loading,
    accountLoaded,
    loadUnknown,
    hasHouse,
    houseless,
    usernameOwed,
    onboardingSeen,
    root,
  });

  const houseOptional = profile?.house_optional ?? null;
  const hasProfile = profile !== null;
  useEffect(() => {
    if (loading || !userId || !hasProfile) return;
    if (!hasHouse) void adoptDeviceFlag(userId, houseOptional);
    else if (houseless) void clearHouseless(userId);
  }, [loading, userId, hasProfile, houseOptional, hasHouse, houseless]);

  const houseSeenFor = useRef<string | null>(null);
  const lastTrace = useRef<GateTrace | null>(null);
  const { settled, leaving } = invitations;
  const opened = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new session is looked at again
  useEffect(() => {
    if (loading) return;
    const lostHouse = !hasHouse && userId !== null && userId === houseSeenFor.current;
    if (hasHouse) houseSeenFor.current = userId;
    else if (lostHouse || !userId) houseSeenFor.current = null;
    if (lostHouse) void markHouseless(userId);

    if (!settled || !ready) return;
    if (leaving.current) {
      if (signedIn && leaving.current.root === root) return;
      leaving.current = null;
    }
    const state: GateState = {
      signedIn,
      accountLoaded,
      loadUnknown,
      root,
      tab,
      usernameOwed,
      hasHouse,
      houseless,
      onboardingSeen,
      lostHouse,
      houseSetup,
      opening: !opened.current,
    };
    if (!signedIn || accountLoaded) opened.current = true;
    const path = gateRedirect(state);
    lastTrace.current = gateTrace(state, path);
    if (!path) return;
    traceSignIn('gate: redirect', lastTrace.current);
    if (AUTH_ROUTES.includes(root ?? '')) Keyboard.dismiss();
    openAlone(path);
  }, [
    session,
    accountLoaded,
    loadUnknown,
    onboardingSeen,
    usernameOwed,
    house,
    loading,
    screen,
    settled,
    ready,
    houseless,
    houseSetup,
  ]);

  const stuck = signedInOnAuthScreen({ signedIn, accountLoaded, root });
  useEffect(() => {
    if (!stuck) return;
    const timer = setTimeout(() => {
      reportSignIn('gate: signed in, still on a sign-in screen', lastTrace.current ?? undefined);
    }, SIGN_IN_WATCHDOG_MS);
    return () => clearTimeout(timer);
  }, [stuck]);

  useEffect(() => {
    if (ready) hideSplash();
  }, [ready]);

  if (!ready) return <Waiting />;
  return loadUnknown ? <NoAccount refused={loadRefused} onRetry={retryLoad} /> : children;
}

function Waiting() {
  return (
    <View style={{ flex: 1, justifyContent: 'center', backgroundColor: colors.bg }}>
      <ActivityIndicator size="large" color={colors.accent} />
    </View>
  );
}

function NoAccount({ refused, onRetry }: { refused: boolean; onRetry: () => void }) {
  return (
    <View
      style={{
        flex: 1,
        justifyContent: 'center',
        gap: space[4],
        padding: PAGE_PAD,
        backgroundColor: colors.bg,
      }}
    >
      <Text variant="title3" accessibilityRole="header">
        {refused ? 'Hovi can’t open your account' : "You're offline"}
      </Text>
      {refused ? (
        <>
          <Text color={colors.textMuted}>
            This version of the app may be too old. Update it, then try again.
          </Text>
          <Button title="Retry" variant="secondary" onPress={onRetry} />
        </>
      ) : (
        <OfflineNotice onRetry={onRetry} />
      )}
    </View>
  );
}

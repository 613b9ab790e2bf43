import { useHouseless } from '@/core/flags/houseless';
import { gateRedirect } from '@/core/gate/gate-rules';
import { useHouseSetupHeld } from '@/core/invitations/first-run';
import { needsUsernamePrompt } from '@/core/people/usernames';
import { useSession } from '@/core/session/session-provider';

/** Whether the gate would let the user stay on the feedback form: from anywhere else the way there leads nowhere. */
export function useMaySendFeedback(): boolean {
  const { session, profile, house, loadedFor, loadFailed } = useSession();
  const houseless = useHouseless();
  const houseSetup = useHouseSetupHeld();
  const accountLoaded = session !== null && loadedFor === session.user.id;
  const redirect = gateRedirect({
    root: 'send-feedback',
    signedIn: session !== null,
    accountLoaded,
    loadUnknown: accountLoaded && loadFailed,
    houseSetup,
    usernameOwed: needsUsernamePrompt(profile),
    hasHouse: house !== null,
    lostHouse: false,
    houseless,
    onboardingSeen: profile?.onboarding_seen === true,
  });
  return redirect === null;
}

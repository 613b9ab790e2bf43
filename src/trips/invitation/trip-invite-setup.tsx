/*
 * Takes a signed-in guest from their profile through the question about notifications to the
 * welcome on the trip. `TripInviteSetup` holds the step and draws it, while `useGuestSteps` does
 * the work once the profile is saved: it joins the trip, marks the first run as done, refreshes
 * the house, and then goes on to the notifications or, with a dead invitation, leaves for the
 * start page. A failure at joining or marking stops this chain, and the next try runs it from the
 * top, passing over what has worked.
 */
import { router } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import Animated, { FadeIn, FadeOut, useSharedValue } from 'react-native-reanimated';
import { dataChanged } from '@/core/data/data-changed';
import { markTripsIntroSeen } from '@/core/flags/trips-intro';
import { clearPendingInvite, holdTripInviteFlow, savePendingInvite } from '@/core/invitations/parked-codes';
import { updateProfile } from '@/core/people/profiles';
import { failureWords, isRefusal } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { attempt, useFlow } from '@/first-run/flow';
import { NEGATIVE, PAGE, SetupTopBar } from '@/first-run/setup-chrome';
import { T, useStill } from '@/first-run/story-kit';
import { ProfileStep, useJoinGroup } from '@/onboarding';
import { useLayer } from '@/platform/layers';
import { showProblem } from '@/shell/alerts';
import { openAlone } from '@/shell/navigation/leave';
import { duration } from '@/ui/base/motion';
import { StepView } from '@/ui/base/step-view';
import { TripWashCard } from './cards';
import type { TripTicket } from './ticket';
import { profileSub } from './ticket-words';
import { TripNotifyStep } from './trip-notify-step';
import { TripYoureIn } from './trip-youre-in';

type TripInviteSetupProps = {
  /** Null for somebody who is on the trip already. */
  code: string | null;
  /** Null for an invitation that no longer works … */
  ticket: TripTicket | null;
  /** … of which this says why. */
  dead: string | null;
  /**
   * Called from the top bar's way back, which stands on the profile step and on no later one.
   */
  onSignOut: () => void;
};

/**
 * Taken in this order, with no step back. A dead invitation leaves from `profile` and sees neither
 * of the others.
 */
type Step = 'profile' | 'notify' | 'in';

/** The first run of somebody who was invited to a trip: their profile, notifications, and the trip. */
export function TripInviteSetup({ code, ticket, dead, onSignOut }: TripInviteSetupProps) {
  const { session, profile } = useSession();
  const [step, setStep] = useState<Step>('profile');
  const [opening, setOpening] = useState(false);
  const { problem, isDead, afterProfile } = useGuestSteps({
    code,
    ticket,
    dead,
    onJoined: () => setStep('notify'),
  });
  const still = useStill();
  const position = useSharedValue(0);
  // Called above the early return for the last step: the hold lasts until the whole component
  // goes, and the hooks keep their order on each render.
  useHeldFlow();

  if (step === 'in' && ticket) {
    // The metadata of the account has no fixed type, so its name counts only if it proves to be a
    // string that is not blank. A profile name made of spaces counts as none and falls through to
    // the account's, and then to "You".
    const accountName: unknown = session?.user.user_metadata.full_name;
    const name = profile?.name?.trim() || (typeof accountName === 'string' && accountName.trim()) || 'You';
    return (
      <TripYoureIn
        ticket={ticket}
        me={{ id: session?.user.id ?? '', name, avatarUrl: profile?.avatar_url ?? null }}
        opening={opening}
        onOpen={() => {
          // `opening` is not set back, since this screen is being replaced; a second press must
          // not replace the route again.
          if (opening) return;
          setOpening(true);
          router.replace(`/trip/${ticket.id}`);
        }}
      />
    );
  }
  return (
    <StepView step={step} style={{ flex: 1, backgroundColor: PAGE }}>
      <StatusBar style="dark" />
      {step === 'profile' && <SetupTopBar onBack={onSignOut} steps={2} position={position} label="1/2" />}
      <Animated.View
        key={step}
        entering={still ? undefined : FadeIn.duration(duration.base)}
        exiting={still ? undefined : FadeOut.duration(duration.instant)}
        style={{ flex: 1 }}
      >
        {step === 'profile' ? (
          <ProfileStep
            trip={{
              sub: ticket
                ? profileSub(ticket)
                : 'Your friends on the trip see your photo, name and username.',
              cta: isDead ? 'Continue' : 'Join the trip',
              beforeSave: clearPendingInvite,
              onSaved: afterProfile,
              above: (
                <View style={{ gap: 10, marginBottom: 12 }}>
                  {ticket && <TripWashCard ticket={ticket} />}
                  <View aria-live="polite">
                    {problem && (
                      <T size={13} line={18} weight="500" color={NEGATIVE} grows>
                        {problem}
                      </T>
                    )}
                  </View>
                </View>
              ),
            }}
          />
        ) : (
          <TripNotifyStep onDone={() => setStep('in')} />
        )}
      </Animated.View>
    </StepView>
  );
}

type GuestSteps = Pick<TripInviteSetupProps, 'code' | 'ticket' | 'dead'> & { onJoined: () => void };

/** What follows the profile. Whatever has worked once is not done again by the next try. */
function useGuestSteps({ code, ticket, dead, onJoined }: GuestSteps) {
  const { session, house, refreshHouse } = useSession();
  const { effects } = useFlow();
  const joinGroup = useJoinGroup();
  const userId = session?.user.id;
  // This and `isDead` read `dead` at the first render only; after that the outcome of `join`
  // decides.
  const [problem, setProblem] = useState(dead);
  /** The invitation leads nowhere; after any other failure the next press joins. */
  const [isDead, setIsDead] = useState(dead !== null);
  // Without a code there is nothing to join, so this starts out true. Both flags are refs: a
  // `retry` that holds on to the `afterProfile` of an earlier render still reads their present
  // value.
  const joined = useRef(code === null);
  const done = useRef(false);

  async function join(trip: TripTicket): Promise<boolean> {
    try {
      const group = { house_id: trip.id, name: trip.name, group_type: 'trip' } as const;
      await joinGroup(code ?? '', group, 'link');
      joined.current = true;
      setProblem(null);
      return true;
    } catch (error) {
      setProblem(failureWords(error, 'Could not join that trip.'));
      // After a refusal the button says "Continue" and the next press passes over joining. After
      // any other failure this is false, and the same button tries again.
      setIsDead(isRefusal(error));
      // A start in between must find it again.
      if (!isRefusal(error)) void savePendingInvite(code);
      return false;
    }
  }

  /** The first run is over, with the trip or without it. */
  async function markDone(user: string): Promise<boolean> {
    if (done.current) return true;
    const marked = await attempt(async () => {
      // `done` is set when both marks have succeeded. If the second fails, the next try makes the
      // first again, so both have to bear being repeated.
      await (house ? markOnboardingSeen(user) : effects.chooseNoHouse(user));
      await markTripsIntroSeen();
    });
    if (marked.ok) {
      done.current = true;
      return true;
    }
    showProblem({
      title: 'Couldn’t finish setting up',
      ghost: 'tiles',
      error: marked.error,
      // Goes through the whole chain and not just the marking, so that the refresh and the next
      // step follow.
      retry: () => void afterProfile(),
    });
    return false;
  }

  // Say the trip is joined but marking fails: the chain ends at `markDone`, and the retry finds
  // `joined` set, marks, refreshes and calls `onJoined`. Say joining is refused: the chain ends at
  // `join`, and on the next press `isDead` is true, so it marks and goes to the start page.
  async function afterProfile(): Promise<void> {
    if (!userId) return;
    if (!isDead && ticket && !joined.current && !(await join(ticket))) return;
    if (!(await markDone(userId))) return;
    // A failure here is ignored, since the joining and the marks are already behind us.
    await refreshHouse().catch(() => {});
    if (isDead) openAlone('/');
    else onJoined();
  }

  return { problem, isDead, afterProfile };
}

/** For those who have a house already. */
async function markOnboardingSeen(userId: string): Promise<void> {
  await updateProfile(userId, { onboarding_seen: true });
  dataChanged();
}

/** Neither other invitations nor the phone's back key lead away from here. */
function useHeldFlow(): void {
  useLayer(true, () => {});
  useEffect(() => {
    // Has to be let go on unmount, as the hold lies outside this component and would outlast it.
    holdTripInviteFlow(true);
    return () => holdTripInviteFlow(false);
  }, []);
}

/*
 * Leads a user from their profile through nickname, headcount and invite to the closing welcome,
 * with side screens for an existing house and for joining by code. HouseSetup owns the address,
 * nickname, count and current step, and the screens get values and callbacks. Two states lie over
 * the steps: `finish` replaces everything with the welcome, and `joining` shows the code screen.
 * Building, or going on without a house, is left to useHouseChoice, which reports back through
 * onBuilt and onNone. In a replay a saved profile leads straight to the nickname, with no refresh
 * or change of route.
 */
import { router } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { type ReactNode, useEffect, useState } from 'react';
import Animated, { FadeIn, FadeOut, useSharedValue, withTiming } from 'react-native-reanimated';
import type { PickedAddress } from '@/core/address';
import { pickedAddress, setJoinIntent, setPickedAddress } from '@/core/invitations/first-run';
import { useSession } from '@/core/session/session-provider';
import { HEADCOUNT, nicknameScreen, SETUP_STEPS, type SetupStep, stepLabel, useFlow } from '@/first-run/flow';
import { PAGE, SetupTopBar } from '@/first-run/setup-chrome';
import { useStill } from '@/first-run/story-kit';
import { firstNameOr } from '@/money/person-labels';
import { hapticSuccess } from '@/platform/haptics';
import { useLayer } from '@/platform/layers';
import { openAlone } from '@/shell/navigation/leave';
import { duration, motion, ms, reduceMotion } from '@/ui/base/motion';
import { StepView } from '@/ui/base/step-view';
import { FirstRunFinish } from '../finish/first-run-finish';
import { JoinStep } from '../join-step/join-step';
import { useKnownUser } from '../profile/known-user';
import { type AfterProfile, ProfileStep } from '../profile/profile-step';
import { HeadcountStep } from './headcount-step';
import { HouseExistsStep } from './house-exists-step';
import { InviteStep, LaterLink } from './invite-step';
import { leaveAccount } from './leave-account';
import { NicknameStep } from './nickname-step';
import { type House, useHouseChoice } from './use-house-choice';

type HouseSetupProps = {
  /** The route that it is shown on. A new account goes on to "/onboarding" after its profile. */
  route: 'onboarding' | 'new-account';
  /** When the welcome at the end has played. */
  onDone?: () => void | Promise<void>;
  /**
   * Takes the place of leaving the account when Back is pressed on the profile step.
   */
  onSignOut?: () => void;
  /** The user means to join a house by its code. */
  onJoinCode?: () => void;
};

/** From the user's profile to a house of their own, an existing one, or none. */
export function HouseSetup({ route, onDone, onSignOut, onJoinCode }: HouseSetupProps) {
  const { house, refreshHouse } = useSession();
  const { mode } = useFlow();
  const live = mode === 'live';
  const { userId, name, photo, profile } = useKnownUser();
  const leave = onSignOut ?? (() => void leaveAccount({ hasProfile: profile !== null }));

  // Read once, at the first render. A replay ignores the stored address and begins without one.
  const [address, setAddress] = useState(() => (live ? pickedAddress() : null));
  // A stored address on the onboarding route means that the profile step is done. This is how the
  // flow goes on after afterProfile has stored the address and moved here from the new-account
  // route.
  const [step, setStep] = useState<SetupStep>(route === 'onboarding' && address ? 'nickname' : 'profile');
  const [nickname, setNickname] = useState('');
  const [count, setCount] = useState<number>(HEADCOUNT.start);
  const [startOwn, setStartOwn] = useState(false);
  const [joining, setJoining] = useState(false);
  // Null while the flow runs. 'none' is a value of its own, so that ending without a house can be
  // told from not having ended.
  const [finish, setFinish] = useState<House | 'none' | null>(null);
  // Fixed at the first render: the profile may change during the flow, and the progress must not
  // vanish halfway.
  const [showProgress] = useState(() => !(live && profile?.onboarding_seen));
  const position = useStepPosition(SETUP_STEPS.indexOf(step));

  // The plan takes the trimmed nickname, the same form that the headcount screen shows.
  const { built, busy, build, justMe } = useHouseChoice({
    userId,
    plan: { address, name: nickname.trim(), headcount: count },
    onBuilt: () => setStep('invite'),
    onNone: () => {
      setPickedAddress(null);
      setFinish('none');
    },
  });

  // Goes one place back in SETUP_STEPS and stays put at the first. Only `step` changes, so the
  // address, nickname and count are still there when the user comes forward again.
  const stepBack = () => {
    // What is changed there now would come too late for the house.
    if (busy !== 'build') setStep(SETUP_STEPS[Math.max(0, SETUP_STEPS.indexOf(step) - 1)]!);
  };
  // Does nothing while there is no built house. The button of the invite step and the link in the
  // top bar both end here.
  const leaveInvite = () => built && setFinish(built);

  // The order matters. After the end, or at the invite, nothing is undone, as the house exists by
  // then; the code screen closes before any step changes; and the profile step stays, since
  // leaving the account is kept for the button in the top bar.
  useLayer(live, () => {
    if (finish || step === 'invite') return;
    if (joining) setJoining(false);
    else if (step !== 'profile') stepBack();
  });

  async function afterProfile(next: AfterProfile, picked: PickedAddress | null): Promise<void> {
    // A newly picked address may have a house of its own, so an earlier choice to start a separate
    // one is dropped.
    const goOn = () => {
      setAddress(picked);
      setStartOwn(false);
      setStep('nickname');
    };
    // A replay stops here whatever `next` says, before anything is stored, refreshed or opened.
    if (!live) return goOn();
    if (next === 'finish') return setFinish(house ?? 'none');
    if (next === 'nickname' && picked) {
      // Stored before the route changes: on the new-account route the onboarding page takes over,
      // and it reads the address from the store when it starts.
      setPickedAddress(picked);
      if (route === 'onboarding') return goOn();
    }
    // A failed refresh must not hold the user on this step, so the error is dropped and the way on
    // is opened all the same.
    await refreshHouse().catch(() => {});
    if (next === 'home') openAlone('/');
    else if (next === 'nickname') router.replace('/onboarding');
    else if (next === 'join-code') {
      // A caller that handles codes itself goes first; otherwise the onboarding route learns of it
      // from its query.
      if (onJoinCode) onJoinCode();
      else router.replace('/onboarding?mode=join');
    }
    // Somebody with an invitation is led to it by the gate.
  }

  // The ending when the caller gives no onDone. The stored address is cleared, or a later first
  // run would begin at its nickname step. The refresh is waited for, so the app opens after it,
  // even if it fails.
  async function openApp(): Promise<void> {
    setPickedAddress(null);
    void setJoinIntent(false);
    await refreshHouse().catch(() => {});
    openAlone('/');
  }

  // Must come before the check of `joining`, which is still true when a successful join sets
  // `finish`.
  if (finish) {
    const home = finish === 'none' ? null : finish;
    return (
      <FirstRunFinish houseId={home?.id ?? null} houseName={home?.name ?? null} onDone={onDone ?? openApp} />
    );
  }
  if (joining) {
    return (
      <JoinStep
        fromHouseExists
        preview={!live}
        onBack={() => setJoining(false)}
        onJoined={({ id, name: joined }) => {
          hapticSuccess();
          setPickedAddress(null);
          setFinish({ id, name: live ? joined : '' });
        }}
      />
    );
  }

  // Without a usable name this is an empty string, for which Greeting has its own wording.
  const greeted = { userId, firstName: firstNameOr(name, ''), photo };
  // The screen can differ from the step. Without an address it is the profile whatever the step
  // says, and the nickname step may show the house that exists instead. Both of those count as one
  // step, so progress and Back treat them alike.
  const screen = !address
    ? 'profile'
    : step === 'nickname'
      ? nicknameScreen({ hasHovi: address.hasHovi, startOwn })
      : step;
  const content = () => {
    // The address is checked again so that TypeScript knows it is set in the cases below.
    if (screen === 'profile' || !address) return <ProfileStep onSaved={afterProfile} />;
    switch (screen) {
      case 'house-exists':
        return (
          <HouseExistsStep
            {...greeted}
            address={address}
            onCode={() => setJoining(true)}
            onSkip={justMe}
            skipBusy={busy === 'none'}
            onStartOwn={() => setStartOwn(true)}
          />
        );
      case 'nickname':
        return (
          <NicknameStep
            {...greeted}
            address={address}
            nickname={nickname}
            onNickname={setNickname}
            onContinue={() => setStep('headcount')}
            onJustMe={justMe}
            justMeBusy={busy === 'none'}
          />
        );
      case 'headcount':
        return (
          <HeadcountStep
            userId={userId}
            name={name}
            photo={photo}
            nickname={nickname.trim()}
            count={count}
            onCount={setCount}
            onBuild={build}
            building={busy === 'build'}
          />
        );
      case 'invite':
        return (
          <InviteStep
            houseName={built?.name ?? nickname.trim()}
            code={built?.code ?? null}
            seats={built?.seats ?? []}
            inviterName={profile?.name ?? null}
            preview={!live}
            onContinue={leaveInvite}
          />
        );
    }
  };

  // The house is made by now, so Back goes away and a link to leave the invite for later appears
  // at the right.
  const inviting = step === 'invite';
  // StepBody is keyed by the screen: a new screen mounts a new body, which makes the fades play,
  // while typing a nickname keeps the body and its state.
  return (
    <StepView step={screen} style={{ flex: 1, backgroundColor: PAGE }}>
      <StatusBar style="dark" />
      <SetupTopBar
        onBack={inviting ? undefined : step === 'profile' ? leave : stepBack}
        position={showProgress ? position : undefined}
        label={showProgress && !inviting ? stepLabel(step) : undefined}
        right={inviting ? <LaterLink onPress={leaveInvite} /> : undefined}
      />
      <StepBody key={screen}>{content()}</StepBody>
    </StepView>
  );
}

/** Each step fades in over the one before. */
function StepBody({ children }: { children: ReactNode }) {
  const still = useStill();
  return (
    <Animated.View
      entering={still ? undefined : FadeIn.duration(duration.base)}
      exiting={still ? undefined : FadeOut.duration(duration.instant)}
      style={{ flex: 1 }}
    >
      {children}
    </Animated.View>
  );
}

/** The place of the current step, on its way there when the step changes. */
function useStepPosition(index: number) {
  // Begins one place early, so a flow opened at index 1 is seen to move there from 0. At index 0,
  // or with reduced motion, it begins where it belongs.
  const [start] = useState(() => (reduceMotion() ? index : Math.max(0, index - 1)));
  const position = useSharedValue(start);
  // The timing runs from the current value, so a step that changes in mid-move carries on from
  // there without a jump.
  useEffect(() => {
    position.value = withTiming(index, motion.timing(ms(duration.slow)));
  }, [index, position]);
  return position;
}

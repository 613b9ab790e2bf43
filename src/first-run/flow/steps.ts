import { clamp01 } from '@/ui/base/clamp01';

/** The counted steps of setting up a house; the finish screen follows them. */
export const SETUP_STEPS = ['profile', 'nickname', 'headcount', 'invite'] as const;
export const FLOW_STEPS = SETUP_STEPS.length;
export type SetupStep = (typeof SETUP_STEPS)[number];

/** "1/4" */
export const stepLabel = (step: SetupStep) => `${SETUP_STEPS.indexOf(step) + 1}/${FLOW_STEPS}`;

/** How full a segment of the step bar is, from 0 to 1; the position may lie between two steps. */
export function segmentFill(position: number, segment: number): number {
  'worklet';
  return clamp01(position + 1 - segment);
}

/** What the user came for: a group whose code they opened, one whose code they mean to type, or a house of their own. */
export type ProfileIntent = 'invite' | 'code' | 'house';

export function profileIntent({
  parkedInvite,
  joinIntent,
}: {
  parkedInvite: boolean;
  joinIntent: boolean;
}): ProfileIntent {
  if (parkedInvite) return 'invite';
  return joinIntent ? 'code' : 'house';
}

type Place = { hasHouse: boolean; houseless: boolean | null; intent?: ProfileIntent };

/** Only who is about to start a house needs an address. */
export const profileAsksAddress = ({ hasHouse, houseless, intent = 'house' }: Place) =>
  !hasHouse && houseless !== true && intent === 'house';

/** Where the first run goes on after the profile. */
export function afterProfile({
  hasHouse,
  onboardingSeen,
  houseless,
  intent = 'house',
}: Place & { onboardingSeen: boolean }): 'home' | 'finish' | 'invite' | 'join-code' | 'nickname' {
  if (hasHouse) return onboardingSeen ? 'home' : 'finish';
  if (houseless) return 'home';
  if (intent === 'invite') return 'invite';
  return intent === 'code' ? 'join-code' : 'nickname';
}

/** A second house at an address is started only by who asks for it. */
export const nicknameScreen = ({ hasHovi, startOwn }: { hasHovi?: boolean | null; startOwn: boolean }) =>
  hasHovi === true && !startOwn ? 'house-exists' : 'nickname';

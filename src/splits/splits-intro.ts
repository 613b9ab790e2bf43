import { fetchIntroSeen, markIntroSeen } from '@/core/flags/intro-seen';
import type { ProfileRecord } from '@/core/records';

export const markSplitsIntroSeen = () => markIntroSeen('splits_intro_seen');

/** When it can't be told, the introduction stays away. */
export const shouldShowSplitsIntro = (): Promise<boolean> =>
  fetchIntroSeen('splits_intro_seen').then(
    (seen) => !seen,
    () => false,
  );

/** The same by the session's profile; null when that doesn't know. */
export function splitsIntroFromProfile(
  profile: Partial<Pick<ProfileRecord, 'id' | 'splits_intro_seen'>> | null | undefined,
  userId: string,
): boolean | null {
  const seen = profile?.id === userId ? profile.splits_intro_seen : null;
  return typeof seen === 'boolean' ? !seen : null;
}

/** Whom this run of the app has led to the introduction: nobody is sent there twice. */
const asked = new Set<string>();

export const splitsIntroAsked = (userId: string) => asked.has(userId);
export const noteSplitsIntroAsked = (userId: string) => void asked.add(userId);
export const forgetSplitsIntroAsked = (userId: string) => void asked.delete(userId);

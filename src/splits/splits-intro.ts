import { supabase } from '@/core/backend/client';
import { currentUserId } from '@/core/backend/current-user';
import { updateProfile } from '@/core/people/profiles';
import type { ProfileRecord } from '@/core/records';

/** Whether the user has seen how bills are split; nobody and unknown count as seen. */
async function fetchSplitsIntroSeen(): Promise<boolean> {
  const userId = await currentUserId();
  if (!userId) return true;
  const { data } = await supabase
    .from('profiles')
    .select('splits_intro_seen')
    .eq('id', userId)
    .maybeSingle()
    .throwOnError();
  return data?.splits_intro_seen ?? true;
}

export async function markSplitsIntroSeen(): Promise<void> {
  const userId = await currentUserId();
  if (userId) await updateProfile(userId, { splits_intro_seen: true });
}

/** When it can't be told, the introduction stays away. */
export const shouldShowSplitsIntro = (): Promise<boolean> =>
  fetchSplitsIntroSeen().then(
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

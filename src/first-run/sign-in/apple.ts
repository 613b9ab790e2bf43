import { supabase } from '@/core/backend/client';
import { createSharedValue } from '@/core/data/shared-value';
import { updateProfile } from '@/core/people/profiles';
import { isNetworkError } from '@/core/problems';
import { trackSignIn } from '@/core/statistics/usage-statistics';
import { askApple } from '@/platform/apple-sign-in';
import { randomUuid, sha256 } from '@/platform/random';
import type { SignInResult } from './google';
import { withOneNetworkRetry } from './network-retry';

/** Whether the sign-in screens show Apple's button. */
export const appleSignInOffered = () => false;

/** Apple tells a name only at the first sign-in, so it is kept for as long as the app runs. */
const appleName = createSharedValue<{ userId: string; name: string } | null>(null);

/** The name that came with this account's sign-in; empty when there was none. */
export function useAppleName(userId: string): string {
  const known = appleName.useValue();
  return userId && known?.userId === userId ? known.name : '';
}

export async function signInWithApple(): Promise<SignInResult> {
  try {
    const nonce = randomUuid();
    const credential = await askApple(await sha256(nonce));
    if (credential === 'cancelled') return { ok: false, cancelled: true };
    const { identityToken: token, fullName } = credential;
    if (!token) return { ok: false, message: 'Apple did not return an identity token.' };
    const { data, error } = await withOneNetworkRetry(
      () => supabase.auth.signInWithIdToken({ provider: 'apple', token, nonce }),
      isNetworkError,
    );
    if (error) return { ok: false, error };
    trackSignIn('apple', data.user);
    const name = [fullName?.givenName, fullName?.familyName].filter(Boolean).join(' ').trim();
    if (name) await keepName(data.user.id, name);
    return { ok: true };
  } catch (error) {
    return { ok: false, error };
  }
}

/** An account without a name takes the one from Apple. */
async function keepName(userId: string, name: string): Promise<void> {
  appleName.set({ userId, name });
  const { data } = await supabase.from('profiles').select('name').eq('id', userId).maybeSingle();
  if (data?.name?.trim()) return;
  await updateProfile(userId, { name }).catch(() => {});
  await supabase.auth.updateUser({ data: { full_name: name } });
}

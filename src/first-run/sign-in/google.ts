import { supabase } from '@/core/backend/client';
import { rilvaWall } from '@/core/diagnostics/trail';
import { isNetworkError } from '@/core/problems';
import { settings } from '@/core/settings';
import { trackSignIn } from '@/core/statistics/usage-statistics';
import { askGoogle } from '@/platform/google-sign-in';
import { withOneNetworkRetry } from './network-retry';

/** How a sign-in ended; `message` is worded for the user, `error` is not. */
export type SignInResult =
  | { ok: true }
  | { ok: false; cancelled: true }
  | { ok: false; message: string }
  | { ok: false; error: unknown };

/** The one way into the app. Afterwards the backend client holds the session, and the gate leads on. */
export async function signInWithGoogle(): Promise<SignInResult> {
  try {
    const answer = await askGoogle({
      clientId: settings.googleClientId,
      localChooser: `${settings.backendUrl}/local/sign-in`,
    });
    if ('cancelled' in answer) return { ok: false, cancelled: true };
    if ('blocked' in answer) {
      rilvaWall(answer.blocked);
      return { ok: false, message: answer.blocked };
    }
    const { idToken: token, nonce } = answer;
    if (!token) return { ok: false, message: 'Google did not return an identity token.' };
    const { data, error } = await withOneNetworkRetry(
      () => supabase.auth.signInWithIdToken({ provider: 'google', token, nonce }),
      isNetworkError,
    );
    if (error) return { ok: false, error };
    trackSignIn('google', data.user);
    return { ok: true };
  } catch (error) {
    return { ok: false, error };
  }
}

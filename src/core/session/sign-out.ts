import { supabase } from '@/core/backend/client';
import { unregisterPush } from '@/core/push/registration';
import { settleWithin } from '@/core/settle-within';

/** The longest wait for each of the two steps that need a network. */
export const SIGN_OUT_UNREGISTER_MS = 2000;

/** Signs out everywhere, and on this phone in any case. */
export async function signOut(): Promise<void> {
  await settleWithin(unregisterPush(), SIGN_OUT_UNREGISTER_MS, false);
  const signedOut = supabase.auth.signOut().then(({ error }) => !error);
  if (await settleWithin(signedOut, SIGN_OUT_UNREGISTER_MS, false)) return;
  console.warn('Signed out on this phone only; the server session may still be live until it expires.');
  await forgetSession().catch(() => {});
}

/** The client kit's own sign-out, also that of one phone, keeps the session when the backend is out of reach. */
function forgetSession(): Promise<void> {
  const { auth } = supabase as unknown as { auth: { _removeSession(): Promise<void> } };
  return auth._removeSession();
}

import { supabase } from '@/core/backend/client';
import { internalsOf } from '@/core/backend/client-internals';
import { unregisterPush } from '@/core/push/registration';
import { settleWithin } from '@/core/settle-within';
import { finishBeforeSigningOut } from './session-end';

/** The longest wait for each of the steps that need a network. */
const SIGN_OUT_UNREGISTER_MS = 2000;

/** Signs out everywhere, or on this phone alone; on this phone in any case. */
export async function signOut({ everywhere = true } = {}): Promise<void> {
  await endOnBackend({ everywhere });
  await forgetSession();
}

let ending: Promise<void> | null = null;

/**
 * The part of signing out that needs a network. It never fails, and takes a few seconds at the longest. Whoever asks
 * meanwhile waits for the same end: after a later one, the phone would forget the next person's session.
 */
export function endOnBackend({ everywhere = true } = {}): Promise<void> {
  ending ??= end(everywhere).finally(() => {
    ending = null;
  });
  return ending;
}

async function end(everywhere: boolean): Promise<void> {
  await finishBeforeSigningOut(SIGN_OUT_UNREGISTER_MS);
  await settleWithin(unregisterPush(), SIGN_OUT_UNREGISTER_MS, false);
  const ended = await settleWithin(endSession(everywhere), SIGN_OUT_UNREGISTER_MS, false);
  if (!ended) {
    console.warn('Signed out on this phone only; the server session may still be live until it expires.');
  }
}

/**
 * Names the session by its token. The client kit's own sign-out would forget whatever session the phone has when the
 * answer comes, which may be the next person's.
 */
async function endSession(everywhere: boolean): Promise<boolean> {
  const { session } = (await supabase.auth.getSession()).data;
  if (!session) return true;
  const { error } = await supabase.auth.admin.signOut(session.access_token, everywhere ? 'global' : 'local');
  return !error;
}

/** The part that the phone does alone. */
export async function forgetSession(): Promise<void> {
  await internalsOf(supabase)
    .auth._removeSession()
    .catch(() => {});
}

import { supabase } from '@/core/backend/client';
import { unregisterPush } from '@/core/push/registration';

/** The longest wait for each of the two steps that need a network. */
export const SIGN_OUT_UNREGISTER_MS = 2000;

/** Signs out everywhere, and on this phone in any case. */
export async function signOut(): Promise<void> {
  await withinTime(unregisterPush()).catch(() => {});
  const { error } = await withinTime(supabase.auth.signOut()).catch((thrown: unknown) => ({ error: thrown }));
  if (!error) return;
  console.warn('Signed out on this phone only; the server session may still be live until it expires.');
  await supabase.auth.signOut({ scope: 'local' }).catch(() => {});
}

function withinTime<T>(work: Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout>;
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('sign-out timed out')), SIGN_OUT_UNREGISTER_MS);
  });
  return Promise.race([work, timeout]).finally(() => clearTimeout(timer));
}

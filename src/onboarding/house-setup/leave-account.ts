import { supabase } from '@/core/backend/client';
import { unregisterPush } from '@/core/push/registration';
import { reportSignIn } from '@/core/session/sign-in-trace';
import { settleWithin } from '@/core/settle-within';

const UNREGISTER_MS = 3000;

/** Back to signing in: leaves the account on this phone only. */
export async function leaveAccount({ hasProfile }: { hasProfile: boolean }): Promise<void> {
  reportSignIn('profile: back to sign in', { hasProfile });
  await settleWithin(unregisterPush(), UNREGISTER_MS, false);
  await supabase.auth.signOut({ scope: 'local' }).catch(() => {});
}

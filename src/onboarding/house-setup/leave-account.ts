import { reportSignIn } from '@/core/session/sign-in-trace';
import { signOut } from '@/core/session/sign-out';

/** Back to signing in: leaves the account on this phone only. */
export async function leaveAccount({ hasProfile }: { hasProfile: boolean }): Promise<void> {
  reportSignIn('profile: back to sign in', { hasProfile });
  await signOut({ everywhere: false });
}

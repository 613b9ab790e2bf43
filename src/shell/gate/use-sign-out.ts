import { countUnsent } from '@/core/expenses/offline-queue';
import { useSession } from '@/core/session/session-provider';
import { endOnBackend, forgetSession } from '@/core/session/sign-out';
import { settings } from '@/core/settings';
import { settleWithin } from '@/core/settle-within';
import { useConfirm } from '@/shell/confirm';
import { useInFront } from '@/shell/navigation/leave';

/** The question waits no longer to know whether there is a network. */
const LOOK_MS = 500;

/** Any answer will do. It is asked for without the session, which may have to be renewed first. */
const findsBackend = () =>
  fetch(`${settings.backendUrl}/auth/v1/health`, { mode: 'no-cors' }).then(
    () => true,
    () => false,
  );

/** Signs out once the user has said so, knowing what would stay behind on this phone. */
export function useSignOut(): () => Promise<void> {
  const { session } = useSession();
  const confirm = useConfirm();
  const inFront = useInFront();
  return async () => {
    const [count, flag] = await Promise.all([
      session ? countUnsent(session.user.id).catch(() => 0) : 0,
      settleWithin(findsBackend(), LOOK_MS, true),
    ]);
    if (!inFront()) return;
    // The question stays, and shows that something happens, for as long as a slow network takes.
    if (await confirm('auth.signOut', { count, flag }, { run: endOnBackend })) await forgetSession();
  };
}

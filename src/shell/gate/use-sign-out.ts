import { countUnsent } from '@/core/expenses/offline-queue';
import { useSession } from '@/core/session/session-provider';
import { endOnBackend, forgetSession } from '@/core/session/sign-out';
import { useConfirm } from '@/shell/confirm';

/** Signs out once the user has said so, knowing what would stay behind on this phone. */
export function useSignOut(): () => Promise<void> {
  const { session } = useSession();
  const confirm = useConfirm();
  return async () => {
    const count = session ? await countUnsent(session.user.id).catch(() => 0) : 0;
    // The question stays, and shows that something happens, for as long as a slow network takes.
    if (await confirm('auth.signOut', { count }, { run: endOnBackend })) await forgetSession();
  };
}

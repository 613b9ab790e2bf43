import { countUnsent } from '@/core/expenses/offline-queue';
import { useSession } from '@/core/session/session-provider';
import { useConfirm } from '@/shell/confirm';

/** Signs out once the user has said so, knowing what would stay behind on this phone. */
export function useSignOut(): () => Promise<void> {
  const { session, signOut } = useSession();
  const confirm = useConfirm();
  return async () => {
    const count = session ? await countUnsent(session.user.id).catch(() => 0) : 0;
    if (await confirm('auth.signOut', { count })) await signOut();
  };
}

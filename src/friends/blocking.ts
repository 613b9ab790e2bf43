import { worded } from '@/core/error-words';
import { blockUser, friendErrorMessage } from '@/core/people/friendships';
import { drainNotifications } from '@/core/push/notify';
import { useConfirm } from '@/shell/confirm';

type Blocking = { userId: string; name: string; sharedLedger: boolean; onBlocked: () => void };

/** The one question before somebody is blocked. */
export function useConfirmBlock() {
  const confirm = useConfirm();
  return async ({ userId, name, sharedLedger, onBlocked }: Blocking): Promise<void> => {
    const run = async () => {
      await worded(blockUser(userId), friendErrorMessage);
      void drainNotifications();
    };
    if (await confirm('user.block', { name, flag: sharedLedger }, { run })) onBlocked();
  };
}

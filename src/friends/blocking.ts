import { blockUser, friendErrorMessage } from '@/core/people/friendships';
import { WordedError } from '@/core/problems';
import { drainNotifications } from '@/core/push/notify';
import { useConfirm } from '@/shell/confirm';

type Blocking = { userId: string; name: string; sharedLedger: boolean; onBlocked: () => void };

/** The one question before somebody is blocked. */
export function useConfirmBlock() {
  const confirm = useConfirm();
  return async ({ userId, name, sharedLedger, onBlocked }: Blocking): Promise<void> => {
    const run = async () => {
      await blockUser(userId).catch((error) => {
        throw new WordedError(friendErrorMessage(error), error);
      });
      void drainNotifications();
    };
    if (await confirm('user.block', { name, flag: sharedLedger }, { run })) onBlocked();
  };
}

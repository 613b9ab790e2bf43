import { router } from 'expo-router';
import { discardAllOf, sendBeforeLeaving } from '@/core/expenses/offline-queue';
import { useSession } from '@/core/session/session-provider';
import { useConfirm } from '@/shell/confirm';
import { ListRow } from '@/ui';
import { afterInteractions } from '@/ui/base/after-interactions';
import { deleteAccount } from './delete-account';
import { leaveBalanceCtx, tripsCtx } from './leave-money';

/** The row with which somebody deletes their account, for settings of the account. */
export function DeleteAccountRow({ first }: { first?: boolean }) {
  const { session, house, signOut } = useSession();
  const confirm = useConfirm();
  if (!session) return null;

  async function remove(userId: string): Promise<void> {
    const [money, trips] = await Promise.all([
      house ? leaveBalanceCtx(house.id, house.currency, userId) : {},
      tripsCtx(),
    ]);
    const context = { groupName: house?.name, ...money, ...trips };
    const run = async () => {
      await sendBeforeLeaving(userId);
      await deleteAccount();
    };
    if (!(await confirm('account.delete', context, { run }))) return;
    await discardAllOf(userId).catch(() => {});
    await signOut().catch(() => {});
    // The gate sends everybody who is signed out to the welcome screen first, and its last word would count.
    afterInteractions(() => router.replace('/sign-in'));
  }

  return (
    <ListRow
      icon="trash-outline"
      destructive
      title="Delete account"
      first={first}
      onPress={() => void remove(session.user.id)}
    />
  );
}

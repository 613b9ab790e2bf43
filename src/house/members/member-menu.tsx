/*
 * Shows what the viewer can do about one member, and carries it out: open the profile, change the
 * role, remove, block or report. Role and removal are for admins and never for oneself. Removal
 * first looks up the member's open money; while that runs, or when something is unsettled, the
 * removal state swaps the menu for another view. Failures in changing a role or checking a balance
 * go to one shared banner with a retry.
 */
import { router } from 'expo-router';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { isAdminOf } from '@/core/groups/find-member';
import { type BannerProblem, bannerProblem } from '@/core/problems';
import type { GroupMemberRecord } from '@/core/records';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { fetchLinkedFriend, useConfirmBlock } from '@/friends';
import { useConfirm } from '@/shell/confirm';
import { useLeave } from '@/shell/navigation/leave';
import {
  Button,
  Card,
  colors,
  iconSize,
  Money,
  Row,
  Screen,
  SheetAction,
  SheetDivider,
  SheetHeader,
  space,
  Text,
} from '@/ui';
import { Icon } from '@/ui/icons/icon';
import { RetryBanner } from '@/ui/states';
import { showToast } from '@/ui/toasts';
import { setHouseRole } from '../leaving/house-role';
import { leaveSheetFor } from './leave-sheet';
import type { MenuProps } from './member-words';
import { fetchOpenMoney, isClear, type MemberMoney, removeMember } from './removal';

/** The menu of somebody with an account. */
export function MemberMenu({ house, member, firstName: name, card }: MenuProps) {
  const { session, refreshHouse } = useSession();
  const viewerId = session?.user.id;
  const isSelf = member.user_id === viewerId;
  // An admin can neither demote nor remove themselves from here.
  const mayManage = isAdminOf(useActiveMembers(), viewerId) && !isSelf;
  const confirm = useConfirm();
  const leave = useLeave('/housemates');
  const confirmBlock = useConfirmBlock();
  const [problem, setProblem] = useState<BannerProblem | null>(null);
  // A ref changes at once, whereas state would let a second tap through until the next render.
  const settingRole = useRef(false);
  // Null shows the menu, 'checking' the wait for the balance, and a money record the reasons why
  // removal is blocked.
  const [removal, setRemoval] = useState<'checking' | MemberMoney | null>(null);

  async function setRole(role: GroupMemberRecord['role']): Promise<void> {
    if (settingRole.current) return;
    setProblem(null);
    // Only taking the role away asks first; making an admin goes straight ahead. A declined
    // question returns before the lock is taken, so nothing has to be undone.
    if (role === 'member' && !(await confirm('admin.remove', { name }))) return;
    settingRole.current = true;
    try {
      await setHouseRole(house.id, member.user_id, role);
      await refreshHouse();
    } catch (error) {
      // The retry starts from the top, so a failed demotion asks for confirmation again.
      setProblem(bannerProblem(error, 'Couldn’t change their role.', () => void setRole(role)));
      return;
    } finally {
      // Also runs after the return in the catch, which is what lets the retry get past the lock.
      settingRole.current = false;
    }
    showToast(role === 'admin' ? `${name} is now an admin` : `${name} is no longer an admin`);
    leave();
  }

  // Goes through the balance check, then the confirmation, then the removal. Each retry fetches
  // the money anew, so a debt settled in between is taken into account.
  async function inspectRemoval(): Promise<void> {
    setProblem(null);
    setRemoval('checking');
    // After a failure the catch yields undefined. Money is then undefined as well, and the code
    // falls through to show the menu again, where the banner stands.
    const moneyOf = await fetchOpenMoney(house.id).catch((error) =>
      setProblem(bannerProblem(error, 'Couldn’t check their balance.', () => void inspectRemoval())),
    );
    const money = moneyOf?.(member.user_id);
    // Leaves the removal view open with the reasons, and no confirmation is asked.
    if (money && !isClear(money)) return setRemoval(money);
    setRemoval(null);
    if (!money) return;
    // Handed to confirm instead of being called here; the refresh and the closing follow only if
    // confirm comes back true.
    const run = () => removeMember(house.id, member.user_id);
    if (!(await confirm('member.remove', { name, card }, { run }))) return;
    await refreshHouse();
    leave();
  }

  async function block(): Promise<void> {
    setProblem(null);
    // A failed lookup counts as no friend, so it doesn't stop the block; the confirmation then
    // hears of no shared ledger.
    const friend = viewerId ? await fetchLinkedFriend(viewerId, member.user_id).catch(() => null) : null;
    await confirmBlock({
      userId: member.user_id,
      name,
      sharedLedger: friend !== null,
      // The toast and the closing wait for this callback, since a question that is declined should
      // leave the menu open.
      onBlocked: () => {
        showToast(`${name} is blocked`);
        leave();
      },
    });
  }

  // Stands in for the whole menu, so no other action can be started during the check. The live
  // region announces when the waiting text gives way to the reasons.
  if (removal) {
    return (
      <Screen fit>
        <SheetHeader title={`Remove ${name}?`} onClose={router.back} />
        <Card>
          <View aria-live="polite">
            {removal === 'checking' ? (
              <Text color={colors.textMuted}>Checking their unsettled balance…</Text>
            ) : (
              <NotYet name={name} money={removal} currency={house.currency} />
            )}
          </View>
        </Card>
        {removal !== 'checking' && (
          <Button title="Go to Settle" onPress={() => leaveSheetFor('/settle', 'navigate')} />
        )}
      </Screen>
    );
  }
  // For oneself only the profile row remains, which is why it is marked as the last one.
  return (
    <Screen fit>
      <SheetHeader title={name} onClose={router.back} />
      {problem && <RetryBanner message={problem.message} onRetry={problem.retry} />}
      <SheetAction
        icon="person-circle-outline"
        title="View profile"
        last={isSelf}
        onPress={() => leaveSheetFor(isSelf ? '/profile' : `/user/${member.user_id}`)}
      />
      {mayManage && (
        <>
          {member.role === 'admin' ? (
            <SheetAction
              icon="shield-checkmark-outline"
              title="Remove admin"
              onPress={() => void setRole('member')}
            />
          ) : (
            <SheetAction
              icon="shield-checkmark-outline"
              title="Make admin"
              subtitle="They can edit house rules and housemates"
              onPress={() => void setRole('admin')}
            />
          )}
          <SheetAction
            icon="trash-outline"
            tint={colors.negative}
            title="Remove from house"
            subtitle="Their balance must be settled first"
            last
            onPress={() => void inspectRemoval()}
          />
          <SheetDivider />
        </>
      )}
      {!isSelf && (
        <>
          <SheetAction icon="ban-outline" tint={colors.negative} title="Block" onPress={() => void block()} />
          <SheetAction
            icon="flag-outline"
            tint={colors.negative}
            title="Report"
            last
            onPress={() => leaveSheetFor({ pathname: '/report-user', params: { id: member.user_id } })}
          />
        </>
      )}
    </Screen>
  );
}

type NotYetProps = { name: string; money: MemberMoney; currency: string };

/** Why a member cannot be removed yet. */
function NotYet({ name, money: { balance, pending, unpaid }, currency }: NotYetProps) {
  // The sign picks the words and Reason prints the amount without it. Pending at -1250 reads “must
  // pay” with 1250 cents; a balance of 300 reads “The house owes” the member 300 cents. Unpaid
  // settlements can cancel out, say 500 to pay and 500 to receive: pending is then 0 and its
  // Reason disappears, so the sentence in between explains what is still open.
  return (
    <>
      <Row style={{ gap: space[2], marginBottom: space[2] }}>
        <Icon name="lock-closed-outline" size={iconSize.md} color={colors.negative} />
        <Text variant="title3" style={{ flex: 1 }}>
          They can’t be removed yet
        </Text>
      </Row>
      <View style={{ gap: space[2] }}>
        <Reason
          text={`Pending settlement: ${name} must ${pending < 0 ? 'pay' : 'receive'}`}
          cents={pending}
          currency={currency}
        />
        {unpaid && Math.abs(pending) < 1 && (
          <Text variant="caption" color={colors.textMuted}>
            {`Pending settlement: ${name} must pay as much as they must receive.`}
          </Text>
        )}
        <Reason
          text={`New unsettled expenses: ${balance < 0 ? `${name} owes` : `The house owes ${name}`}`}
          cents={balance}
          currency={currency}
        />
      </View>
    </>
  );
}

function Reason({ text, cents, currency }: { text: string; cents: number; currency: string }) {
  // Less than one cent either way counts as nothing. NotYet uses the same limit for pending, so
  // its amount and the sentence about equal sums never appear together.
  if (Math.abs(cents) < 1) return null;
  return (
    <Text variant="caption" color={colors.textMuted}>
      {text} <Money cents={Math.abs(cents)} currency={currency} variant="caption" />.
    </Text>
  );
}

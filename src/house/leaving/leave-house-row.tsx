import { router } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { failureWords } from '@/core/problems';
import type { GroupRecord } from '@/core/records';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { OPEN_KEY } from '@/money/settle-periods';
import { useConfirm } from '@/shell/confirm';
import { Button, colors, ListRow, Sheet, space, Text } from '@/ui';
import { afterSheets } from '@/ui/sheets/sheet-tracker';
import { needsSuccessor } from './house-role';
import { leaveHouse } from './leave-house';
import { fetchLeaveMoney, isSettled, leaveBalanceCtx, owedLine } from './leave-money';
import { SuccessorSheet } from './successor-sheet';

/** What stands between the user and the door. */
type Check =
  /** With the period on the settle page in which it can be done. */
  | { kind: 'owed'; line: string; period: string }
  | { kind: 'checkFailed'; line: string }
  | { kind: 'pickAdmin' };

/** The row with which somebody leaves the house, once their money there is settled and it has an admin. */
export function LeaveHouseRow({ first }: { first?: boolean }) {
  const { session, house } = useSession();
  if (!session || !house) return null;
  return <LeaveRow key={house.id} house={house} userId={session.user.id} first={first} />;
}

type LeaveRowProps = { house: GroupRecord; userId: string; first?: boolean };

function LeaveRow({ house, userId, first }: LeaveRowProps) {
  const { refreshHouse } = useSession();
  const active = useActiveMembers();
  const confirm = useConfirm();
  const [check, setCheck] = useState<Check | null>(null);

  async function leave(): Promise<void> {
    const left = await confirm(
      'house.leave',
      { groupName: house.name, ...(await leaveBalanceCtx(house.id, house.currency, userId)) },
      { run: () => leaveHouse(house, userId) },
    );
    if (left) await refreshHouse();
  }

  async function begin(): Promise<void> {
    setCheck(null);
    const money = await fetchLeaveMoney(house.id, userId).catch((error) => {
      setCheck({ kind: 'checkFailed', line: failureWords(error, 'Leaving needs your balance at zero.') });
    });
    if (!money) return;
    const period = money.owesIn[0] ?? OPEN_KEY;
    if (!isSettled(money)) setCheck({ kind: 'owed', line: owedLine(money, house.currency), period });
    else if (needsSuccessor(active, userId)) setCheck({ kind: 'pickAdmin' });
    else await leave();
  }

  const close = () => setCheck(null);
  const closeAnd = (next: () => void) => {
    close();
    afterSheets(next);
  };

  return (
    <>
      <ListRow
        icon="exit-outline"
        destructive
        title="Leave this house"
        first={first}
        onPress={() => void begin()}
      />
      <MoneySheet
        check={check}
        onClose={close}
        onSettle={(period) =>
          closeAnd(() => router.push({ pathname: '/settle', params: { settlement: period } }))
        }
        onRetry={() => closeAnd(() => void begin())}
      />
      <SuccessorSheet
        visible={check?.kind === 'pickAdmin'}
        houseId={house.id}
        userId={userId}
        onClose={close}
        onPicked={() => closeAnd(() => void leave())}
      />
    </>
  );
}

type MoneySheetProps = {
  check: Check | null;
  onClose: () => void;
  onSettle: (period: string) => void;
  onRetry: () => void;
};

/** Why the user cannot leave yet. */
function MoneySheet({ check, onClose, onSettle, onRetry }: MoneySheetProps) {
  const owed = check?.kind === 'owed' && check;
  const line = check && 'line' in check ? check.line : '';
  return (
    <Sheet
      visible={Boolean(owed) || check?.kind === 'checkFailed'}
      onClose={onClose}
      title={owed ? 'Settle up before you leave' : 'Couldn’t check your balance'}
      footer={
        <View style={{ flexDirection: 'row', gap: space[3] }}>
          <Button title="Not now" variant="secondary" onPress={onClose} style={{ flex: 1 }} />
          {owed ? (
            <Button title="Settle" onPress={() => onSettle(owed.period)} style={{ flex: 1 }} />
          ) : (
            <Button title="Try again" onPress={onRetry} style={{ flex: 1 }} />
          )}
        </View>
      }
    >
      <Text color={colors.textMuted} style={{ textAlign: 'center', marginBottom: space[2] }}>
        {owed ? `${line} Leaving needs you settled up, so nobody is left out of pocket.` : line}
      </Text>
    </Sheet>
  );
}

import { View } from 'react-native';
import { colors, Money, Text } from '@/ui';
import type { DirectLedgerBalance } from '../ledger/direct-ledger-data';
import { BalanceSkeleton } from './ledger-skeletons';

type HeroBalanceProps = {
  /** Null until it is known. */
  balance: DirectLedgerBalance | null;
  first: string;
};

/** Whether there is a balance to speak of with somebody in the viewer's ledger. */
export const hasBalance = (balance: DirectLedgerBalance | null, sharesGroup: boolean) =>
  !balance || balance.rowCount > 0 || sharesGroup;

/** Who owes whom, for the page's dark header. */
export function HeroBalance({ balance, first }: HeroBalanceProps) {
  if (!balance) return <BalanceSkeleton />;
  const { balanceCents: cents, rowCount } = balance;
  if (cents === 0) {
    return (
      <Text variant="title2" color={colors.onInkMuted}>
        {rowCount > 0 ? 'All settled up' : 'All square'}
      </Text>
    );
  }
  return (
    <View style={{ alignItems: 'center' }}>
      <Money
        cents={Math.abs(cents)}
        variant="title2"
        color={cents > 0 ? colors.onCardPositive : colors.onCardNegative}
        numberOfLines={1}
      />
      <Text variant="caption" color={colors.onInkMuted}>
        {cents > 0 ? `${first} owes you` : 'You owe'}
      </Text>
    </View>
  );
}

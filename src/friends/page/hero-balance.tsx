import type { ReactNode } from 'react';
import { View } from 'react-native';
import { colors, Money, Text } from '@/ui';
import type { DirectLedgerBalance } from '../ledger/direct-ledger-data';
import { LedgerBalanceSkeleton } from './ledger-skeletons';

type HeroBalanceInput = {
  /** Null until it is known. */
  balance: DirectLedgerBalance | null;
  /** The two share a house or a trip. */
  hasGroups: boolean;
  first: string;
};

/** Who owes whom, for the page's dark header; null where there is nothing to speak of. */
export function heroBalance({ balance, hasGroups, first }: HeroBalanceInput): ReactNode {
  if (!balance) return <LedgerBalanceSkeleton />;
  const { balanceCents: cents, rowCount } = balance;
  if (cents === 0) {
    if (!rowCount && !hasGroups) return null;
    return (
      <Text variant="title2" color={colors.onInkMuted}>
        {rowCount ? 'All settled up' : 'All square'}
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

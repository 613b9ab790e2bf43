/*
 * Shows one row that sums up what the user still has to pay and to get among the given transfers,
 * and opens the trip's settle-up when pressed.
 */
import { router } from 'expo-router';
import type { StyleProp, ViewStyle } from 'react-native';
import type { OutstandingTransfer } from '@/core/expenses/settled-expenses';
import type { GroupRecord } from '@/core/records';
import { formatMoney, toDollars } from '@/money/money';
import { outstandingCents } from '@/money/transfers';
import { Group, ListRow } from '@/ui';

type StillToPayProps = {
  trip: GroupRecord;
  me: string;
  transfers: readonly OutstandingTransfer[];
  style?: StyleProp<ViewStyle>;
};

/** Leads to the payments that a trip still waited for when it was reopened. */
export function StillToPay({ trip, me, transfers, style }: StillToPayProps) {
  if (!transfers.length) return null;
  const money = (side: 'from_user' | 'to_user', words: string) => {
    const cents = outstandingCents(transfers, side, me);
    // A side that comes to zero gives false, which the caption's filter drops, so no stray
    // separator shows. With 1250 cents to pay and none to come, the caption holds the first part
    // alone.
    return cents > 0 && `${formatMoney(toDollars(cents), trip.currency)} ${words}`;
  };
  return (
    <Group style={style}>
      <ListRow
        hoviIcon="settle-up"
        title="Settle-up"
        caption={[money('from_user', 'to pay'), money('to_user', 'to come')].filter(Boolean).join(' · ')}
        onPress={() => router.push({ pathname: '/trip-settle', params: { group: trip.id } })}
      />
    </Group>
  );
}

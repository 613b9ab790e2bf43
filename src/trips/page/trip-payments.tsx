/*
 * Sums up the user's unfinished payments in one row that leads to the settle-up, and draws nothing
 * when there are none to tell of. Pending payments show as amounts on either side, while paid ones
 * show as a number, and only to the person who gets them.
 */
import { router } from 'expo-router';
import type { StyleProp, ViewStyle } from 'react-native';
import type { GroupRecord } from '@/core/records';
import { formatCents } from '@/money/money';
import { plural } from '@/money/text';
import { outstandingCents } from '@/money/transfers';
import { Group, ListRow } from '@/ui';
import type { TripPayment } from './trip-page-data';

type TripPaymentsProps = {
  trip: GroupRecord;
  me: string;
  payments: readonly TripPayment[];
  style?: StyleProp<ViewStyle>;
};

/** Leads to the settle-up of a trip that was reopened, while a payment there still concerns the user. */
export function TripPayments({ trip, me, payments, style }: TripPaymentsProps) {
  const pending = payments.filter(({ status }) => status === 'pending');
  const toCheck = payments.filter(({ status, to_user }) => status === 'paid' && to_user === me).length;
  const money = (side: 'from_user' | 'to_user', words: string) => {
    const cents = outstandingCents(pending, side, me);
    return cents > 0 && `${formatCents(cents, trip.currency)} ${words}`;
  };
  // A part with nothing to tell is false and drops out. One paid payment to the user leaves a
  // single entry, so the row shows; one that the user made leaves none.
  const caption = [
    money('from_user', 'to pay'),
    money('to_user', 'to come'),
    toCheck > 0 && `${plural(toCheck, 'payment')} to check`,
  ].filter(Boolean);
  return (
    caption.length > 0 && (
      <Group style={style}>
        <ListRow
          hoviIcon="settle-up"
          title="Settle-up"
          caption={caption.join(' · ')}
          onPress={() => router.push({ pathname: '/trip-settle', params: { group: trip.id } })}
        />
      </Group>
    )
  );
}

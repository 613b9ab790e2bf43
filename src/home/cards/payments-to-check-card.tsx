import { type Href, router } from 'expo-router';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchPaymentsToCheck } from '@/core/payments/transfer-data';
import { formatMoney } from '@/money/money';
import { pressedOpacity } from '@/ui';
import { Press } from '@/ui/controls/press';
import { AttentionCard, AttentionLine } from './attention-card';

/** Payments to the user in groups that they have left: those of which the payer’s page asks whether they have arrived, and
 * those still to come from people who have no such page. */
export function PaymentsToCheckCard({ userId }: { userId: string }) {
  const { data } = useFocusData(() => fetchPaymentsToCheck(), [userId], {
    cacheKey: `payments-to-check:${userId}`,
    beside: true,
  });
  const payments = (data ?? []).filter(({ status }) => status !== 'received');
  const paid = payments.filter(({ status }) => status === 'paid');
  if (!payments.length) return null;
  return (
    <AttentionCard icon="cash-outline" title={paid.length ? 'HAS IT ARRIVED?' : 'STILL TO COME'}>
      {paid.map(({ id, payer_id, payer_name, amount, currency, group_name }) => {
        const text = `${payer_name} paid you ${formatMoney(amount, currency)} for ${group_name}`;
        return (
          <Press
            key={id}
            label={`${text}. Check`}
            onPress={() => router.push(`/user/${payer_id}` as Href)}
            pressedStyle={{ opacity: pressedOpacity }}
          >
            <AttentionLine text={text} action="Check" />
          </Press>
        );
      })}
      {payments
        .filter(({ status }) => status === 'pending')
        .map(({ id, payer_name, amount, currency, group_name }) => (
          <AttentionLine
            key={id}
            text={`${payer_name} still owes you ${formatMoney(amount, currency)} for ${group_name}`}
          />
        ))}
    </AttentionCard>
  );
}

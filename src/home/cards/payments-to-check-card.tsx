import { type Href, router } from 'expo-router';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchPaymentsToCheck } from '@/core/payments/transfer-data';
import { formatMoney } from '@/money/money';
import { pressedOpacity } from '@/ui';
import { Press } from '@/ui/controls/press';
import { AttentionCard, AttentionLine } from './attention-card';

/** Payments of which only the payer’s page asks whether they have arrived. */
export function PaymentsToCheckCard({ userId }: { userId: string }) {
  const { data } = useFocusData(() => fetchPaymentsToCheck(), [userId], {
    cacheKey: `payments-to-check:${userId}`,
    beside: true,
  });
  const open = (data ?? []).filter(({ status }) => status === 'paid');
  if (!open.length) return null;
  return (
    <AttentionCard icon="cash-outline" title="HAS IT ARRIVED?">
      {open.map(({ id, payer_id, payer_name, amount, currency, group_name }) => {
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
    </AttentionCard>
  );
}

import { useFocusData } from '@/core/data/use-focus-data';
import { fetchPaymentsToCheck, type PaymentToCheck } from '@/core/payments/transfer-data';

const NONE: readonly PaymentToCheck[] = [];

/** What the person says they have paid, where only their page can ask whether it has arrived. */
export function usePaymentsToCheck(accountId: string | null) {
  const { data, refresh } = useFocusData(
    async () => (accountId ? fetchPaymentsToCheck(accountId) : NONE),
    [accountId],
    { beside: true },
  );
  return { payments: data ?? NONE, refresh };
}

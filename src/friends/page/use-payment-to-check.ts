import { useFocusData } from '@/core/data/use-focus-data';
import { fetchPaymentsToCheck } from '@/core/payments/transfer-data';

/** The oldest payment that the person says they have made, where only their page can ask whether it has arrived. */
export function usePaymentToCheck(accountId: string | null) {
  const { data } = useFocusData(async () => (accountId ? fetchPaymentsToCheck(accountId) : []), [accountId], {
    beside: true,
  });
  return data?.[0] ?? null;
}

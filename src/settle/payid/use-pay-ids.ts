import { useFocusData } from '@/core/data/use-focus-data';
import { fetchPayIds } from './payid-data';

/** By user id: null without a PayID, undefined until it is known. */
export type PayIdOf = (userId: string) => string | null | undefined;

/** Those of the people whom the viewer pays. They are phone numbers and addresses: nothing keeps them on the phone. */
export function usePayIds(payees: readonly string[]): PayIdOf {
  const { data } = useFocusData(() => fetchPayIds(payees), [payees.join()], { beside: true });
  return (userId) => (data ? (data.get(userId) ?? null) : undefined);
}

import { useFocusData } from '@/core/data/use-focus-data';
import { fetchPayIds, type PayIds } from './payid-data';

const NONE: PayIds = new Map();

/** Those of the people whom the viewer pays. They are phone numbers and addresses: nothing keeps them on the phone. */
export function usePayIds(payees: readonly string[]): PayIds {
  const { data } = useFocusData(() => fetchPayIds(payees), [payees.join()], { beside: true });
  return data ?? NONE;
}

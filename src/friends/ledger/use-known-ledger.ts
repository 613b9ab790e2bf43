import { ledgerCacheKey } from '@/core/data/focus-cache';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchPersonalLedger, ledgerFromPhone } from './ledger-data';

/** The user's ledger for a form: at once as the phone remembers it, and `fresh` once it has been loaded anew. */
export const useKnownLedger = (userId: string | null) =>
  useFocusData(fetchPersonalLedger, [userId], {
    cacheKey: userId && ledgerCacheKey(userId),
    persist: ledgerFromPhone,
    minRefetchMs: 0,
  });

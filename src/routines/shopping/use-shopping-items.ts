import { useState } from 'react';
import { createRowKeeper } from '@/core/data/keep-rows';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchShoppingItems, type ShoppingItemRecord } from './shopping-data';

/** The house's list as it is saved. Home loads it too, so that the phone has it in a shop without a network. */
export function useShoppingItems(houseId: string | null, userId: string) {
  const [keepRows] = useState(() => createRowKeeper<ShoppingItemRecord>());
  return useFocusData(async () => (houseId ? keepRows(await fetchShoppingItems(houseId)) : []), [houseId], {
    cacheKey: houseId && `shopping:${userId}:${houseId}`,
    persist: (items) => items,
    minRefetchMs: 0,
  });
}

import { useState } from 'react';
import { createRowKeeper } from '@/core/data/keep-rows';
import { useFocusData } from '@/core/data/use-focus-data';
import { randomUuid } from '@/platform/random';
import { isHeldDelete, useDeleted } from '../held-deletes';
import { NO_IDS, withIds, withoutIds } from '../id-set';
import { useTicks, withTicks } from '../tick-list';
import {
  addShoppingItem,
  clearDoneShoppingItems,
  fetchShoppingItems,
  restoreShoppingItems,
  type ShoppingItemRecord,
  setShoppingItemDone,
} from './shopping-data';
import { splitList, withAdded } from './shopping-rules';

/** Under which an item's delete is held. */
export const deleteKey = ({ id }: Pick<ShoppingItemRecord, 'id'>) => `shopping:${id}`;

/**
 * The house's list as it shows. Every change shows at once and is saved behind it; when saving fails, the change goes
 * and its step throws.
 */
export function useShoppingList(houseId: string, userId: string) {
  const [keepRows] = useState(() => createRowKeeper<ShoppingItemRecord>());
  const loader = useFocusData(async () => keepRows(await fetchShoppingItems(houseId)), [houseId]);
  const { renewed, refresh } = loader;
  const saved = loader.data ?? [];
  const [added, setAdded] = useState<readonly ShoppingItemRecord[]>([]);
  const [cleared, setCleared] = useState(NO_IDS);
  const deleted = useDeleted();
  const { overlay, settling, tick } = useTicks(setShoppingItemDone, renewed);

  const there = withAdded(saved, added).filter(
    (item) => !cleared.has(item.id) && !deleted.has(deleteKey(item)),
  );
  const items = withTicks(there, overlay);

  return {
    ...splitList(items, settling),
    isEmpty: items.length === 0,
    loading: loader.loading,
    /** Loading has failed, and there is no earlier list to show in its place. */
    unknown: loader.data === null && loader.error !== null,
    refresh,
    refreshing: loader.refreshing,
    pullToRefresh: loader.pullToRefresh,

    async add(name: string): Promise<void> {
      const id = randomUuid();
      const created_at = new Date().toISOString();
      const item = { id, house_id: houseId, name, quantity: null, added_by: userId, done: false, created_at };
      setAdded((others) => [...others, item]);
      try {
        await addShoppingItem({ id, houseId, name, addedBy: userId });
        await renewed();
      } finally {
        setAdded((others) => others.filter((other) => other !== item));
      }
    },

    /** What is still being added can be neither ticked nor deleted. */
    isSaved: ({ id }: ShoppingItemRecord) => saved.some((item) => item.id === id),

    tick,

    /** Takes everything ticked off the list, for the whole house; answers what went. */
    async clearDone(): Promise<ShoppingItemRecord[]> {
      const staying = saved.filter((item) => settling.has(item.id) || isHeldDelete(deleteKey(item)));
      const going = saved.filter((item) => item.done && !overlay.has(item.id) && !staying.includes(item));
      const ids = going.map(({ id }) => id);
      const showAgain = () => setCleared((all) => withoutIds(all, ...ids));
      setCleared((all) => withIds(all, ...ids));
      try {
        const gone = await clearDoneShoppingItems(
          houseId,
          staying.map(({ id }) => id),
        );
        void renewed().then(showAgain);
        return gone;
      } catch (error) {
        showAgain();
        throw error;
      }
    },

    async restore(items: readonly ShoppingItemRecord[]): Promise<void> {
      await restoreShoppingItems(items);
      setCleared((all) => withoutIds(all, ...items.map(({ id }) => id)));
      await refresh();
    },
  };
}

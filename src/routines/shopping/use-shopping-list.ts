import { useRef, useState } from 'react';
import { useLiveList } from '@/core/live/use-group-realtime';
import { provesNothingChanged } from '@/core/problems';
import { cancelHeldDelete, holdDelete, isHeldDelete, useDeleted } from '../held-deletes';
import { NO_IDS, withIds, withoutIds } from '../id-set';
import { useAdded, useTicks, withTicks } from '../tick-list';
import {
  addShoppingItem,
  clearDoneShoppingItems,
  deleteShoppingItem,
  restoreShoppingItems,
  type ShoppingItemRecord,
  setShoppingItemDone,
} from './shopping-data';
import { splitList } from './shopping-rules';
import { useShoppingItems } from './use-shopping-items';

type Item = ShoppingItemRecord;
const LIVE = ['shopping_items'] as const;

/**
 * The house's list as it shows. Each change shows at once and is saved behind it; when saving fails, what was there
 * before shows again and the step throws.
 */
export function useShoppingList(houseId: string, userId: string) {
  const loader = useShoppingItems(houseId, userId);
  const { renewed } = loader;
  useLiveList(LIVE, houseId, loader.refresh);
  const saved = loader.data ?? [];

  const additions = useAdded(
    `shopping:${userId}:${houseId}`,
    saved,
    ({ id, name }) => addShoppingItem({ id, houseId, name, addedBy: userId }),
    renewed,
  );
  const [cleared, setCleared] = useState(NO_IDS);
  /** What a clearing without an answer may have taken off the list. */
  const perhapsCleared = useRef<readonly Item[]>([]);
  const deleted = useDeleted();
  const ticks = useTicks(setShoppingItemDone, renewed);
  const there = additions.all.filter(({ id }) => !cleared.has(id) && !deleted.has(deleteKey(id)));
  const items = withTicks(there, ticks.overlay);

  return {
    ...splitList(items, ticks.settling),
    isEmpty: items.length === 0,
    loading: loader.loading,
    /** Loading has failed: the list may be out of date. */
    error: loader.error,
    /** There is no earlier list either. */
    unknown: loader.data === null && loader.error !== null,
    refreshing: loader.refreshing,
    reload: loader.pullToRefresh,

    isSaved: additions.isSaved,
    hasFailed: additions.hasFailed,
    addAgain: additions.addAgain,
    giveUp: additions.giveUp,

    async add(text: string): Promise<void> {
      const name = text.trim();
      if (!name) return;
      await additions.add({
        content: ['shopping', houseId, name],
        rowOf: (id) => ({
          id,
          house_id: houseId,
          name,
          quantity: null,
          added_by: userId,
          done: false,
          created_at: new Date().toISOString(),
        }),
      });
    },

    tick: ticks.tick,

    /** Deletes the item once `putBack` can no longer be pressed. */
    remove({ id }: Item, onError: (error: unknown) => void): void {
      holdDelete(deleteKey(id), () => deleteShoppingItem(id), onError);
    },
    putBack: ({ id }: Item) => cancelHeldDelete(deleteKey(id)),

    /** Takes everything that is ticked off the list, for the whole house; answers what went. */
    async clearDone(): Promise<Item[]> {
      const stays = ({ id }: Item) =>
        ticks.settling.has(id) || ticks.overlay.get(id) === false || isHeldDelete(deleteKey(id));
      const going = saved.filter((item) => item.done && !ticks.overlay.has(item.id) && !stays(item));
      const ids = going.map(({ id }) => id);
      const showAgain = () => setCleared((all) => withoutIds(all, ids));
      setCleared((all) => withIds(all, ids));
      try {
        const gone = await clearDoneShoppingItems(
          houseId,
          saved.filter(stays).map(({ id }) => id),
        );
        void renewed().then(showAgain);
        const before = perhapsCleared.current.filter(({ id }) => !gone.some((item) => item.id === id));
        perhapsCleared.current = [];
        return [...before, ...gone];
      } catch (error) {
        showAgain();
        if (!provesNothingChanged(error)) {
          perhapsCleared.current = going;
          void renewed();
        }
        throw error;
      }
    },

    async restore(gone: readonly Item[]): Promise<void> {
      const ids = gone.map(({ id }) => id);
      try {
        await restoreShoppingItems(gone);
      } finally {
        // Also after a failure, which may be that of the answer alone: the list shows what there is.
        setCleared((all) => withoutIds(all, ids));
      }
    },
  };
}

const deleteKey = (id: string) => `shopping:${id}`;

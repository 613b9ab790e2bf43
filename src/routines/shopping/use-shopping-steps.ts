/*
 * Puts undo and failure messages around the changes that `useShoppingList` makes. That hook throws
 * when a tick or a clearing fails, and the steps here catch it and offer another try. Items that
 * aren't saved yet are left alone by ticking and deleting.
 */
import { twice } from '@/core/backend/twice';
import { failureWords } from '@/core/problems';
import { showProblem } from '@/shell/alerts';
import { runUndoable } from '@/shell/confirm';
import { useSteady } from '@/ui/base/use-steady';
import { showToast } from '@/ui/toasts';
import { notTicked, tellFailure } from '../tick-list';
import type { ShoppingItemRecord } from './shopping-data';
import type { useShoppingList } from './use-shopping-list';

/** What each press on the list does, and what it says when that fails. */
export function useShoppingSteps(list: ReturnType<typeof useShoppingList>) {
  async function toggle(item: ShoppingItemRecord): Promise<void> {
    if (!list.isSaved(item)) return;
    const done = !item.done;
    try {
      await list.tick(item.id, done);
    } catch (error) {
      tellFailure(error, notTicked(done), () => toggle(item));
    }
  }

  async function remove(item: ShoppingItemRecord): Promise<void> {
    if (!list.isSaved(item)) return;
    await runUndoable('shopping.delete', {
      ctx: { name: item.name },
      // The delete is held back and runs after `do` has returned, so its failure can't be thrown
      // to `runUndoable` and comes through this callback.
      do: async () => list.remove(item, (error) => showToast(failureWords(error, 'Couldn’t delete that.'))),
      undo: async () => list.putBack(item),
    });
  }

  async function clearDone(): Promise<void> {
    // The number is known only once the clearing has answered, so `runUndoable` gets the object
    // first and `do` fills it in.
    const ctx = { count: 0 };
    let cleared: ShoppingItemRecord[] = [];
    try {
      await runUndoable('shopping.clearChecked', {
        ctx,
        do: async () => {
          cleared = await twice(list.clearDone);
          ctx.count = cleared.length;
          // A housemate was quicker.
          if (!cleared.length) return 'nothing';
        },
        undo: () => list.restore(cleared),
      });
    } catch (error) {
      showProblem({
        title: 'Couldn’t clear the ticked items',
        nothingChanged: 'They’re still on the list.',
        error,
        ghost: 'checklist',
        retry: clearDone,
      });
    }
  }

  return { clearDone, toggle: useSteady(toggle), remove: useSteady(remove) };
}

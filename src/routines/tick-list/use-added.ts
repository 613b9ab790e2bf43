import { useState } from 'react';
import { underKeptId } from '@/core/backend/lost-answers';
import { provesNothingChanged } from '@/core/problems';
import { NO_IDS, withIds } from '../id-set';
import { withAdded } from './tick-state';

/** What people add to a list whose data `renewed` loads anew: each row shows at once and is saved behind it. */
export function useAdded<Item extends { id: string }>(saved: readonly Item[], renewed: () => Promise<void>) {
  const [added, setAdded] = useState<readonly Item[]>([]);
  /** Stored, though no load has shown them yet. */
  const [stored, setStored] = useState(NO_IDS);

  /** Throws when saving fails. The same `content` goes out under the same id again, so that it is stored once. */
  const add = (content: unknown, rowOf: (id: string) => Item, save: (id: string) => Promise<void>) =>
    underKeptId(content, async (id) => {
      const row = rowOf(id);
      setAdded((others) => [...others, row]);
      try {
        await save(id);
        setStored((ids) => withIds(ids, [id]));
        await renewed();
      } catch (error) {
        // It may be on the list all the same.
        if (!provesNothingChanged(error)) void renewed();
        throw error;
      } finally {
        setAdded((others) => others.filter((other) => other !== row));
      }
    });

  return {
    all: withAdded(saved, added),
    /** What is still being added can be neither ticked, opened nor deleted. */
    isSaved: ({ id }: Item) => stored.has(id) || saved.some((item) => item.id === id),
    add,
  };
}

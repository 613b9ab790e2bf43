import { useEffect, useState } from 'react';
import { underKeptId } from '@/core/backend/lost-answers';
import { createSharedValue } from '@/core/data/shared-value';
import { provesNothingChanged } from '@/core/problems';
import { whenSessionEnds } from '@/core/session/session-end';
import { NO_IDS, withIds } from '../id-set';
import { withAdded } from './tick-state';

type Row = { id: string };

type Addition<Item> = {
  /** Goes out under the same id again, so that it is stored once. */
  content: unknown;
  rowOf: (id: string) => Item;
  save: (id: string) => Promise<void>;
};

/** What could not be put on its list stays there for another try, also when the page was left. */
const notAdded = createSharedValue<readonly (Addition<Row> & { listId: string; row: Row })[]>([]);
whenSessionEnds(() => notAdded.set([]));

/** What people add to a list whose data `renewed` loads anew: each row shows at once and is saved behind it. */
export function useAdded<Item extends Row>(
  listId: string,
  saved: readonly Item[],
  renewed: () => Promise<void>,
) {
  const [added, setAdded] = useState<readonly Item[]>([]);
  /** Stored, though no load has shown them yet. */
  const [stored, setStored] = useState(NO_IDS);
  const failed = notAdded.useValue().filter((entry) => entry.listId === listId);

  const giveUp = ({ id }: Row) => notAdded.set(notAdded.get().filter(({ row }) => row.id !== id));
  useEffect(() => {
    // Only the answer had got lost.
    const ids = new Set(saved.map(({ id }) => id));
    const rest = notAdded.get().filter(({ row }) => !ids.has(row.id));
    if (rest.length < notAdded.get().length) notAdded.set(rest);
  }, [saved]);

  /** Throws when saving fails. */
  const add = (addition: Addition<Item>): Promise<void> =>
    underKeptId(addition.content, async (id) => {
      const row = addition.rowOf(id);
      setAdded((others) => [...others, row]);
      try {
        await addition.save(id);
        setStored((ids) => withIds(ids, [id]));
        await renewed();
      } catch (error) {
        notAdded.set([...notAdded.get(), { ...addition, listId, row }]);
        // It may be on the list all the same.
        if (!provesNothingChanged(error)) void renewed();
        throw error;
      } finally {
        setAdded((others) => others.filter((other) => other !== row));
      }
    });

  return {
    all: withAdded(saved, [...failed.map(({ row }) => row as Item), ...added]),
    /** What is still being added can be neither ticked, opened nor deleted. */
    isSaved: ({ id }: Item) => stored.has(id) || saved.some((item) => item.id === id),
    add,
    /** Whether adding it has failed: then it can be added again, or given up. */
    hasFailed: ({ id }: Item) => failed.some(({ row }) => row.id === id),
    async addAgain(item: Item): Promise<void> {
      const entry = failed.find(({ row }) => row.id === item.id);
      if (!entry) return;
      giveUp(item);
      await add(entry as unknown as Addition<Item>);
    },
    giveUp,
  };
}

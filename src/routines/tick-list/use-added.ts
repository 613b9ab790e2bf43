import { useEffect, useState } from 'react';
import { keepId, underKeptId } from '@/core/backend/lost-answers';
import { cacheGeneration, readPersisted, writePersisted } from '@/core/data/focus-cache';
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
};

type NotAdded = { listId: string; content: unknown; row: Row };

/** What could not be put on its list stays there for another try, also when the page was left or the app has ended. */
const notAdded = createSharedValue<readonly NotAdded[]>([]);
/** The lists for which the phone has been asked. */
const recalled = new Set<string>();
whenSessionEnds(() => {
  notAdded.set([]);
  recalled.clear();
});

const keyOf = (listId: string) => `not-added:${listId}`;

function changeNotAdded(listId: string, change: (entries: readonly NotAdded[]) => readonly NotAdded[]): void {
  const isOfList = (entry: NotAdded) => entry.listId === listId;
  const before = notAdded.get().filter(isOfList);
  const now = change(before);
  if (now.length === before.length) return;
  notAdded.set([...notAdded.get().filter((entry) => !isOfList(entry)), ...now]);
  void writePersisted(keyOf(listId), now);
}

async function recallNotAdded(listId: string): Promise<void> {
  if (recalled.has(listId)) return;
  recalled.add(listId);
  const generation = cacheGeneration();
  const kept = (await readPersisted(keyOf(listId), { anyBuild: true })) as NotAdded[] | null;
  if (kept && generation === cacheGeneration()) changeNotAdded(listId, (entries) => [...kept, ...entries]);
}

/**
 * What people add to a list whose data `renewed` loads anew: each row shows at once and is saved behind it. The list's id
 * must hold the user's.
 */
export function useAdded<Item extends Row>(
  listId: string,
  saved: readonly Item[],
  save: (row: Item) => Promise<void>,
  renewed: () => Promise<void>,
) {
  const [added, setAdded] = useState<readonly Item[]>([]);
  /** Stored, though no load has shown them yet. */
  const [stored, setStored] = useState(NO_IDS);
  const failed = notAdded.useValue().filter((entry) => entry.listId === listId);
  useEffect(() => void recallNotAdded(listId), [listId]);

  const giveUp = ({ id }: Row) =>
    changeNotAdded(listId, (entries) => entries.filter(({ row }) => row.id !== id));
  const hasFailed = failed.length > 0;
  useEffect(() => {
    if (!hasFailed) return;
    // Only the answer had got lost.
    const ids = new Set(saved.map(({ id }) => id));
    changeNotAdded(listId, (entries) => entries.filter(({ row }) => !ids.has(row.id)));
  }, [listId, saved, hasFailed]);

  /** Throws when saving fails. */
  const add = ({ content, rowOf }: Addition<Item>): Promise<void> =>
    underKeptId(content, async (id) => {
      const row = rowOf(id);
      setAdded((others) => [...others, row]);
      try {
        await save(row);
        setStored((ids) => withIds(ids, [id]));
        await renewed();
      } catch (error) {
        changeNotAdded(listId, (entries) => [...entries, { listId, content, row }]);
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
      keepId(entry.content, item.id);
      await add({ content: entry.content, rowOf: (id) => ({ ...item, id }) });
    },
    giveUp,
  };
}

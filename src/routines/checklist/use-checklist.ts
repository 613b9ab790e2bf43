/*
 * Keeps one group's checklist on screen by merging four layers: the loaded rows, rows added here,
 * ticks laid over them and deletes being held back. Each render takes the rows from `useAdded`,
 * drops those in `useDeleted` and then applies `withTick`, so sections and progress count what the
 * user sees rather than what was last loaded. Ticks and deletes need a row that `isSaved` accepts.
 */
import { useFocusData } from '@/core/data/use-focus-data';
import { useLiveList } from '@/core/live/use-group-realtime';
import { failureWords } from '@/core/problems';
import { runUndoable } from '@/shell/confirm';
import { useSteady } from '@/ui/base/use-steady';
import { showToast } from '@/ui/toasts';
import { cancelHeldDelete, holdDelete, useDeleted } from '../held-deletes';
import { notTicked, tellFailure, useAdded, useTicks } from '../tick-list';
import { addChecklistItem, deleteChecklistItem, fetchChecklist, setChecklistDone } from './checklist-data';
import {
  type ChecklistItemRecord,
  cleanTitle,
  isDone,
  photosOf,
  progressOf,
  splitList,
  withTick,
} from './checklist-rules';
import { usePhotoLinks } from './use-photo-links';

type Item = ChecklistItemRecord;
const LIVE = ['checklist_items'] as const;

/**
 * The held deletes share one map for the whole app, so the prefix marks the key as a checklist
 * item's: id 7 becomes `item:7`. The filter and `remove` must build it alike, or a deleted row
 * would stay in view.
 */
const deleteKey = (id: string) => `item:${id}`;

/** A trip's list as it shows, and what each press on it does. Changes show at once and are saved behind it. */
export function useChecklist(groupId: string, me: string) {
  const loader = useFocusData(() => fetchChecklist(groupId), [groupId], {
    cacheKey: `checklist:${me}:${groupId}`,
    persist: (items) => items,
    minRefetchMs: 0,
  });
  const { data, renewed } = loader;
  useLiveList(LIVE, groupId, loader.refresh);
  // Before a first load `data` is null and the list counts as empty; `unknown` below reads `data`
  // itself, so it can still tell the two apart.
  const saved = data ?? [];
  const { all, isSaved, hasFailed, addAgain, giveUp, ...additions } = useAdded(
    `checklist:${me}:${groupId}`,
    saved,
    ({ id, title }) => addChecklistItem({ id, groupId, title }),
    renewed,
  );
  const ticks = useTicks(setChecklistDone, renewed);
  const deleted = useDeleted();

  // With `??` an overlay of false still wins: a row loaded as done but just unticked shows as
  // open.
  const items = all
    .filter(({ id }) => !deleted.has(deleteKey(id)))
    .map((item) => withTick(item, ticks.overlay.get(item.id) ?? isDone(item), me));
  // Only the first photo of each row is asked for, as `thumbOf` looks up no other.
  const links = usePhotoLinks(
    items.flatMap(({ comments }) => photosOf(comments).slice(0, 1)),
    data,
  );

  async function add(text: string): Promise<void> {
    const title = cleanTitle(text);
    if (!title) return;
    await additions.add({
      content: ['checklist', groupId, title],
      rowOf: (id) => placeholder(id, groupId, title, me),
    });
  }

  async function toggle(item: Item): Promise<void> {
    if (isSaved(item)) await tick(item.id, !isDone(item));
  }
  async function tick(id: string, done: boolean): Promise<void> {
    try {
      await ticks.tick(id, done);
    } catch (error) {
      // Trying again repeats the same `done` value instead of toggling, so it can't turn the wish
      // round.
      tellFailure(error, notTicked(done), () => tick(id, done));
    }
  }

  async function remove(item: Item): Promise<void> {
    if (!isSaved(item)) return;
    const key = deleteKey(item.id);
    // The reload isn't awaited, so its failure can't pass for a failed delete and bring the row
    // back.
    const run = async () => {
      await deleteChecklistItem(item.id);
      void renewed();
    };
    await runUndoable('checklist.delete', {
      ctx: { name: item.title },
      do: async () =>
        holdDelete(key, run, (error) => showToast(failureWords(error, 'Couldn’t delete that.'))),
      undo: async () => cancelHeldDelete(key),
    });
  }

  return {
    ...splitList(items, ticks.settling),
    ...progressOf(items),
    loading: loader.loading,
    /** Loading has failed: the list may be out of date. */
    error: loader.error,
    /** There is no earlier list either. */
    unknown: data === null && loader.error !== null,
    reload: loader.refresh,
    thumbOf: ({ comments }: Item) => links.get(photosOf(comments)[0] ?? '') ?? null,
    isSaved,
    hasFailed,
    addAgain,
    giveUp,
    add,
    toggle: useSteady(toggle),
    remove: useSteady(remove),
  };
}

/** Stands at the list's end until the backend has given the line its place. */
function placeholder(id: string, groupId: string, title: string, me: string): Item {
  // One moment serves both timestamps and the sort key, so they agree.
  const now = new Date();
  const at = now.toISOString();
  return {
    id,
    group_id: groupId,
    title,
    note: null,
    added_by: me,
    created_at: at,
    updated_at: at,
    done_by: null,
    done_at: null,
    sort_key: now.getTime(),
    comments: [],
  };
}

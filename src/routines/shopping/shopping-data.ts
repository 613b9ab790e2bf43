import { allRows } from '@/core/backend/all-rows';
import { supabase } from '@/core/backend/client';
import { changeOnce, insertOnce } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import type { Row } from '@/database';

/**
 * One thing that the house needs. The phone makes its id, so that it is known before it is saved. `quantity` is neither
 * set nor shown; it is kept when an item is taken off and put back.
 */
export type ShoppingItemRecord = Row<'shopping_items'>;

const COLUMNS = 'id, house_id, name, quantity, added_by, done, created_at';

const items = () => supabase.from('shopping_items');

/** The house's whole list, in the order in which it was written. */
export const fetchShoppingItems = (houseId: string) =>
  allRows<ShoppingItemRecord>((from, to) =>
    items()
      .select('*')
      .eq('house_id', houseId)
      .order('created_at')
      .order('id')
      .range(from, to)
      .throwOnError(),
  );

/** Also succeeds when an earlier try under the same id was stored. */
export async function addShoppingItem(item: {
  id: string;
  houseId: string;
  name: string;
  addedBy: string;
}): Promise<void> {
  const { id, houseId, name, addedBy } = item;
  await insertOnce('shopping_items', { id, house_id: houseId, name, added_by: addedBy }, 'id');
  dataChanged();
}

export async function setShoppingItemDone(id: string, done: boolean): Promise<void> {
  await changeOnce('shopping_items', id, { done });
  dataChanged();
}

/** Also succeeds when somebody else was quicker. */
export async function deleteShoppingItem(id: string): Promise<void> {
  await twice(() => items().delete().eq('id', id).throwOnError());
  dataChanged();
}

/** Takes everything off the list that is ticked at the backend, but for the items to keep; answers what went. */
export async function clearDoneShoppingItems(
  houseId: string,
  keep: Iterable<string> = [],
): Promise<ShoppingItemRecord[]> {
  const kept = notInList(keep);
  const ticked = items().delete().eq('house_id', houseId).eq('done', true);
  const { data } = await (kept ? ticked.not('id', 'in', kept) : ticked).select(COLUMNS).throwOnError();
  dataChanged();
  return data ?? [];
}

/** Puts cleared items back as they were, each in its old place. */
export async function restoreShoppingItems(rows: readonly ShoppingItemRecord[]): Promise<void> {
  if (!rows.length) return;
  // Those that are there already came back with an earlier try.
  await twice(() =>
    items()
      .upsert([...rows], { onConflict: 'id', ignoreDuplicates: true })
      .throwOnError(),
  );
  dataChanged();
}

/** Ids in the form that a filter of the backend takes; null without any. */
function notInList(ids: Iterable<string>): string | null {
  const list = [...ids];
  return list.length ? `(${list.join(',')})` : null;
}

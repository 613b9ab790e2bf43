/*
 * Runs the shopping list's functions against a backend with a new house and a signed-in member.
 * One list goes through adding, ticking, clearing, undoing and deleting, so each step builds on
 * the rows left by the one before. A listener counts the change signals along the way.
 */
import { randomUUID } from 'node:crypto';
import { onDataChanged } from '@/core/data/data-changed';
import { signInApp } from '@/core/testing';
import { newHouse } from '../../../local/household';
import {
  addShoppingItem,
  clearDoneShoppingItems,
  deleteShoppingItem,
  fetchShoppingItems,
  restoreShoppingItems,
  setShoppingItemDone,
} from './shopping-data';

test('clearing takes what is ticked but for the items to keep, and undoing puts it back in its place', async () => {
  const { id: houseId, people } = await newHouse('Ada');
  const { id: addedBy } = await signInApp(people[0]);
  const changed = jest.fn();
  const leave = onDataChanged(changed);
  const names = async () => (await fetchShoppingItems(houseId)).map(({ name }) => name);

  const ids: string[] = [];
  // Added one by one, so that their times of creation follow this order.
  for (const name of ['Milk', 'Bread', 'Eggs', 'Soap']) {
    const id = randomUUID();
    ids.push(id);
    await addShoppingItem({ id, houseId, name, addedBy });
  }
  for (const id of ids.slice(1)) await setShoppingItemDone(id, true);
  const before = await fetchShoppingItems(houseId);

  // Soap is ticked as well, but is named as one to keep.
  const cleared = await clearDoneShoppingItems(houseId, [ids[3]!]);
  // Sorted, as a delete promises no order for the rows it returns.
  expect(cleared.map(({ name }) => name).sort()).toEqual(['Bread', 'Eggs']);
  expect(await names()).toEqual(['Milk', 'Soap']);
  await restoreShoppingItems(cleared);
  expect(await fetchShoppingItems(houseId)).toEqual(before);

  expect(await clearDoneShoppingItems(houseId)).toHaveLength(3);
  // Four items added, three ticked, two clearings and one restoring make ten; reading does not
  // signal.
  expect(changed).toHaveBeenCalledTimes(10);
  await restoreShoppingItems([]);
  expect(changed).toHaveBeenCalledTimes(10);

  await deleteShoppingItem(ids[0]!);
  // The second delete finds no row, yet succeeds and signals.
  await deleteShoppingItem(ids[0]!);
  expect(await names()).toEqual([]);
  // PostgreSQL's code for a violated check constraint: a blank name is refused by the database.
  // The error comes before the signal, so only the two deletes raise the count to twelve.
  await expect(addShoppingItem({ id: randomUUID(), houseId, name: ' ', addedBy })).rejects.toMatchObject({
    code: '23514',
  });
  expect(changed).toHaveBeenCalledTimes(12);
  leave();
});

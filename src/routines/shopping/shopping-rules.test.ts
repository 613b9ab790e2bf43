/*
 * Checks how unsaved items join the saved list and how ticked ones are divided between card and
 * fold.
 */
import { withAdded } from '../tick-list/tick-state';
import type { ShoppingItemRecord } from './shopping-data';
import { splitList } from './shopping-rules';

/**
 * Only the two fields that these tests need; the cast hides that the others are absent.
 */
const item = (id: string, done = false) => ({ id, done }) as ShoppingItemRecord;
const ids = (items: readonly ShoppingItemRecord[]) => items.map(({ id }) => id).join(' ');

test('an item just added stands last until the saved list has it', () => {
  const saved = [item('milk'), item('bread')];
  expect(ids(withAdded(saved, [item('bread'), item('eggs')]))).toBe('milk bread eggs');
  // With nothing to add, the very same array comes back, not an equal copy.
  expect(withAdded(saved, [item('bread')])).toBe(saved);
});

test('a ticked item keeps its place in the card while it settles, but is no longer to get', () => {
  const items = [item('milk'), item('bread', true), item('eggs', true), item('soap')];
  const { toGet, card, fold } = splitList(items, new Set(['eggs']));
  // Bread and eggs are both ticked, so two are left to get; eggs is still settling and stays in
  // the card.
  expect([toGet, ids(card), ids(fold)]).toEqual([2, 'milk eggs soap', 'bread']);
});

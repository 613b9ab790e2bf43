/**
 * Holds the fixed category lists for houses and trips and turns a stored key back into a full row
 * or a label. Both lists end in the same OTHER row, so a failed lookup in categoryInfo still
 * returns a member of whichever list was searched. Group types arrive as loose strings, and
 * whatever is not exactly 'trip' gets the house list.
 */
export type GroupType = 'house' | 'trip';

export type Category = { key: string; label: string; icon: string };

const OTHER = { key: 'other', label: 'Other', icon: 'ellipsis-horizontal-circle-outline' } as const;

export const HOUSE_CATEGORIES = [
  { key: 'groceries', label: 'Groceries', icon: 'cart-outline' },
  { key: 'bills', label: 'Bills & utilities', icon: 'flash-outline' },
  { key: 'rent', label: 'Rent', icon: 'key-outline' },
  { key: 'household', label: 'Household', icon: 'brush-outline' },
  { key: 'eating_out', label: 'Eating out', icon: 'restaurant-outline' },
  { key: 'internet', label: 'Internet & phone', icon: 'wifi-outline' },
  OTHER,
] as const satisfies readonly Category[];

/**
 * Keys may exist in one list only: categoryInfo('food', 'house') finds nothing and gives the OTHER
 * row, while categoryLabel('food') searches both lists and gives 'Food & Drink'.
 */
export const TRIP_CATEGORIES = [
  { key: 'accommodation', label: 'Accommodation', icon: 'bed-outline' },
  { key: 'transport', label: 'Transport', icon: 'train-outline' },
  { key: 'food', label: 'Food & Drink', icon: 'restaurant-outline' },
  { key: 'activities', label: 'Activities', icon: 'ticket-outline' },
  { key: 'shopping', label: 'Shopping', icon: 'bag-handle-outline' },
  { key: 'fuel', label: 'Fuel', icon: 'speedometer-outline' },
  OTHER,
] as const satisfies readonly Category[];

export type CategoryRow = (typeof HOUSE_CATEGORIES | typeof TRIP_CATEGORIES)[number];

export function categoriesFor(groupType?: string | null): readonly CategoryRow[] {
  return groupType === 'trip' ? TRIP_CATEGORIES : HOUSE_CATEGORIES;
}

/** For a key of either list, whichever the group; a word that is no key stays as it is. */
export const categoryLabel = (key: string): string =>
  [...HOUSE_CATEGORIES, ...TRIP_CATEGORIES].find((category) => category.key === key)?.label ?? key;

/** Whatever the group's list lacks counts as "Other". */
export function categoryInfo(key: string | null | undefined, groupType?: string | null): CategoryRow {
  return categoriesFor(groupType).find((category) => category.key === key) ?? OTHER;
}

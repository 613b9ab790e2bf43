import type { IdSet } from '../id-set';
import type { ShoppingItemRecord } from './shopping-data';

type Item = ShoppingItemRecord;

/** Parts the list into its card and the fold below; an item just ticked stays in the card while it settles. */
export function splitList(items: readonly Item[], settling: IdSet) {
  const inCard = ({ id, done }: Item) => !done || settling.has(id);
  return {
    toGet: items.filter(({ done }) => !done).length,
    card: items.filter(inCard),
    fold: items.filter((item) => !inCard(item)),
  };
}

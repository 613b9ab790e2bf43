import type { ReactNode } from 'react';
import { useIncrementalCount } from '@/ui/base/use-incremental-count';
import { MovingRow } from './moving-row';

/** Enough to fill a screen; the rows below follow when there is time. */
const FIRST_ROWS = 20;

/** So many more than there are may be drawn, so that a new row never waits. */
const HEADROOM = 10;

type MovingRowsProps<Item> = {
  items: readonly Item[];
  /** Draws one; for long lists by a component that is wrapped in `memo`. */
  children: (item: Item, last: boolean) => ReactNode;
};

/** The rows of a card, which come, go and change places in a way that the eye can follow. */
export function MovingRows<Item extends { id: string }>({ items, children }: MovingRowsProps<Item>) {
  const drawn = useIncrementalCount(items.length + HEADROOM, FIRST_ROWS);
  return items
    .slice(0, drawn)
    .map((item, index) => <MovingRow key={item.id}>{children(item, index === items.length - 1)}</MovingRow>);
}

/** What lists that people tick off together are made of. */
export { AddRow } from './add-row';
export { ChecklistTick } from './checklist-tick';
export { DoneFold } from './done-fold';
export { besideTick, listCard, ROW_MIN, SETTLE_MS, TICK_SIZE, tickPlace } from './look';
export { MovingRows } from './moving-rows';
export { RowHairline } from './row-hairline';
export { SwipeToDelete } from './swipe-to-delete';
export { withTicks } from './tick-state';
export { useAddRowInView } from './use-add-row-in-view';
export { useAdded } from './use-added';
export { useTickedFade } from './use-ticked-fade';
export { useTicks } from './use-ticks';

/** What lists that people tick off together are made of. */
export { AddRow } from './add-row';
export { ChecklistTick } from './checklist-tick';
export { DoneFold } from './done-fold';
export { listCard, TICK_SIZE } from './look';
export { MovingRows } from './moving-rows';
export { NotAddedRow, tellNotAdded } from './not-added-row';
export { notTicked, tellFailure } from './tell-failure';
export { TickRow } from './tick-row';
export { withTicks } from './tick-state';
export { useAddRowInView } from './use-add-row-in-view';
export { useAdded } from './use-added';
export { useTicks } from './use-ticks';

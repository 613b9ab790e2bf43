/** Receipt reading, as far as the forms that take a photo and split by items need it. */
export {
  amountFromRead,
  type ByItemPreview,
  byItemPreview,
  byItemSave,
  byItemTouched,
  hasUnsavedInput,
  houseStart,
  itemsLanded,
} from './lines/by-item';
export { formatItemName } from './lines/item-name';
export { ownerSetKey, personOrder, sharedLabel, shareOfPool } from './lines/line-order';
export { assigneesOf, fittedUnits, isDeleted, type LineState, unitsOf } from './lines/line-state';
export { countPrefix, measureCaption, NO_MEASURE } from './lines/measures';
export {
  isAdjustmentLine,
  type ReceiptLine,
  type ReviewSummary,
  reviewItemName,
  type SavedLine,
} from './lines/receipt-line';
export { type ReceiptLinesState, useReceiptLines } from './lines/use-receipt-lines';
export type { LateFill, PhotoFailure, PhotoFill, ReceiptParseItem, ScanSnapshot } from './records';

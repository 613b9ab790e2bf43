/** The rules of receipts that other features need. What they draw and hook into stands in `parts`. */
export { guessCategory } from './category/guess-category';
export {
  type ByItemPreview,
  byItemPreview,
  byItemSave,
  byItemTouched,
  hasUnsavedInput,
} from './lines/by-item';
export { formatItemName } from './lines/item-name';
export { ownerSetKey, personOrder, sharedLabel, shareOfPool } from './lines/line-order';
export {
  assigneesOf,
  fittedUnits,
  isDeleted,
  type LineState,
  linesAtTable,
  ownersState,
  unitsOf,
} from './lines/line-state';
export { countPrefix, measureCaption, NO_MEASURE } from './lines/measures';
export {
  type ReceiptLine,
  type ReviewSummary,
  reviewItemName,
  type SavedLine,
} from './lines/receipt-line';
export { type ReceiptLinesState, useReceiptLines } from './lines/use-receipt-lines';
export { exifStamp, looksLikeScreenshot, type Screenshot } from './photo/screenshots';
export { isAdjustmentLine, parseOcrLines, parseReceipt } from './reading/parse-ocr-lines';
export { outdatesLines } from './reading/photo-fill';
export type { LateFill, PhotoFailure, PhotoFill, ReceiptParseItem, ScanSnapshot } from './records';
export { releaseScanHandoff, type ScanHandoff, scanHandoff } from './scan/handoff';

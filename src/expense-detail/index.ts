/** The page of an expense, and printed receipts. */
export { ReceiptPrintScreen } from './receipt/print-screen';
export { ReceiptEdge } from './receipt/receipt-edge';
export { buildSplitReceipt, type ReceiptModel, type ReceiptPair } from './receipt/receipt-model';
export { saveToPhotos } from './receipt/send-picture';
export { SHARE_CAPTION } from './receipt/share-caption';

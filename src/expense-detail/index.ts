/** The page of an expense, and printed receipts. */
export { ReceiptPrintScreen } from './receipt/print-screen';
export { ReceiptEdge } from './receipt/receipt-edge';
export { buildSplitReceipt } from './receipt/receipt-model';
export { SHARE_CAPTION } from './receipt/share-caption';

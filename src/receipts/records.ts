/** What reading a photo gives. Prices are in currency units with two decimals. */
import type { PurchaseMoment } from '@/money/purchase-moment';
import type { Measure } from './lines/measures';

/** A place in a photo, as fractions of it. */
export type Frame = { left: number; top: number; width: number; height: number };

/** A text that was recognised in a photo. */
export type OcrLine = { text: string; frame?: Frame };

export const LINE_KINDS = ['product', 'round_off', 'surcharge', 'fee', 'tip', 'bill_discount'] as const;
/** Everything but products changes the bill as a whole. */
export type LineKind = (typeof LINE_KINDS)[number];

export type AdjustmentKind =
  'weight' | 'quantity' | 'void' | 'deposit' | 'loyalty' | 'promotion' | 'discount';

/** Something printed under a line that changed or explains its price. */
export type LineAdjustment = {
  kind: AdjustmentKind;
  /** The rows of the receipt that said so. */
  label: string;
  amountCents: number;
};

/** One line of a read receipt. */
export type ReceiptParseItem = Measure & {
  kind: LineKind;
  name: string;
  /** After all adjustments; 0 for a voided line. */
  price: number;
  /** As printed. */
  basePrice: number;
  voided: boolean;
  adjustments: readonly LineAdjustment[];
};

export type ReceiptParse = {
  merchant: string | null;
  merchantKnown: boolean;
  items: ReceiptParseItem[];
  total: number | null;
  subtotal: number | null;
  purchaseDate: string | null;
  purchaseTime: string | null;
  itemsTotal: number;
  savings: number;
  cashOut: number | null;
  /** How much more the total says than the lines. */
  discrepancy: number;
  balanced: boolean;
  warnings: string[];
};

type NamedPrice = { name: string; price: number };

/** A first read that a second one replaced. */
export type FirstRead = {
  merchant: string;
  total: number | null;
  items: NamedPrice[];
  warning: string | null;
};

/** What a read saw, kept for the report of a misread receipt. */
export type ScanSnapshot = FirstRead & {
  source: 'claude' | 'textract' | 'device';
  lines: readonly OcrLine[];
  firstRead?: FirstRead;
};

type ReadBase = { merchant: string; moment: PurchaseMoment; snapshot: ScanSnapshot };

export type ReceiptRead =
  | (ReadBase & {
      kind: 'items';
      items: readonly ReceiptParseItem[];
      printedTotal: number | null;
      cashOut: number | null;
    })
  /** No line could be read. */
  | (ReadBase & { kind: 'total'; total: number });

/** What the screen of a bank or a wallet tells about a payment. */
export type PaymentRead = {
  amount: number | null;
  payee: string | null;
  reference: string | null;
  moment: PurchaseMoment;
  category?: string;
};

export type PhotoReadResult =
  | {
      kind: 'receipt';
      read: ReceiptRead;
      /** A better read under way; it never fails. */
      later?: Promise<ReceiptRead>;
    }
  | { kind: 'payment'; payment: PaymentRead }
  | { kind: 'too-many' | 'not-ready' | 'nothing' };

/** What a photo gives to a form. A missing value says nothing: the form keeps its own. */
export type PhotoFill = {
  kind: 'receipt' | 'payment';
  amountCents: number | null;
  vendor: string | null;
  description: string | null;
  moment: PurchaseMoment;
  /** What was bought, for guessing what kind of purchase it was. */
  items: { name: string; cents: number }[];
  printedCents: number | null;
  /** All read lines, voided ones too. */
  lines?: readonly ReceiptParseItem[];
  cashOutCents?: number | null;
  /** A restaurant's bill, which names the table or its guests. */
  atTable?: boolean;
  /** The lines follow later. */
  itemsPending?: boolean;
  category?: string;
};

export type LateFill = { fill: PhotoFill; snapshot: ScanSnapshot };

export type PhotoFailure = 'unreadable' | 'limited' | 'not-ready' | 'refund';

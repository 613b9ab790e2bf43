import type { FriendSplitItem } from '@/money/friend-split';

// A seam: the receipts feature words measures for every receipt line, and takes this over once it does.

type Measure = Pick<FriendSplitItem, 'quantity' | 'unit' | 'unitPrice'>;

const isCount = ({ quantity, unit }: Measure) =>
  quantity !== null && !unit && quantity > 1 && Number.isInteger(quantity);

/** "3× ", for several pieces. */
export const countPrefix = (measure: Measure) => (isCount(measure) ? `${measure.quantity}× ` : '');

/** "$2.50 each" or "0.5 kg · $3.00/kg"; null for a single piece. */
export function measureCaption(measure: Measure, price: number): string | null {
  const { quantity, unit, unitPrice } = measure;
  if (quantity === null) return null;
  if (isCount(measure)) return `$${(unitPrice ?? price / quantity).toFixed(2)} each`;
  if (!unit) return null;
  const amount = `${Math.round(quantity * 1000) / 1000} ${unit}`;
  return unitPrice === null ? amount : `${amount} · $${unitPrice.toFixed(2)}/${unit}`;
}

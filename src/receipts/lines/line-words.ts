/** The small print of receipt lines. */
import { formatMoney } from '@/money/money';
import type { AdjustmentKind, LineKind } from '../records';
import { assigneesOf, fittedUnits } from './line-state';
import { countPrefix, type Measure, measureCaption } from './measures';
import { type ReceiptLine, reviewItemName } from './receipt-line';

const ADJUSTMENT_LABELS: Readonly<Record<AdjustmentKind, string>> = {
  discount: 'discount applied',
  loyalty: 'member price',
  promotion: 'multi-buy saving',
  deposit: 'container deposit',
  void: 'voided at the register',
  weight: 'priced by weight',
  quantity: 'priced by quantity',
};

const BILL_LINES: readonly (readonly [kind: LineKind, one: string, several: string])[] = [
  ['round_off', 'Rounding', 'Rounding'],
  ['surcharge', 'Surcharge', 'Surcharges'],
  ['fee', 'Fee', 'Fees'],
  ['tip', 'Tip', 'Tips'],
  ['bill_discount', 'Discount', 'Discounts'],
];

const measureOf = ({ quantity, unitPrice, unit }: ReceiptLine): Measure => ({
  quantity,
  unitPrice,
  unit,
});

/** "3× Pies" */
export const lineLabel = (line: ReceiptLine): string => countPrefix(line) + reviewItemName(line);

type Around = {
  currency?: string;
  nameOf: (id: string) => string;
  inOrder: (ids: readonly string[]) => string[];
};

/** What one piece costs, who takes how many, and why the price is another one than printed. */
export function lineCaption(line: ReceiptLine, isVoucher: boolean, around: Around): string {
  const { currency } = around;
  return [
    measureCaption(measureOf(line), line.price, currency),
    unitsNote(line, around),
    isVoucher ? 'Nothing else is shared, so it’s on everyone with items' : adjustmentNote(line, currency),
  ]
    .filter(Boolean)
    .join(' · ');
}

function unitsNote({ state, quantity }: ReceiptLine, { nameOf, inOrder }: Around): string {
  const units = fittedUnits(state, quantity);
  if (!units || quantity === null) return '';
  const owners = assigneesOf(state);
  const taken = units.reduce((total, count) => total + count, 0);
  return [
    ...inOrder(owners).map((id) => `${nameOf(id)} ${units[owners.indexOf(id)]}`),
    ...(taken < quantity ? [`${quantity - taken} shared`] : []),
  ].join(' · ');
}

function adjustmentNote({ adjustments, basePrice }: ReceiptLine, currency?: string): string {
  const changes = adjustments.filter(({ amountCents }) => amountCents !== 0);
  if (changes.length === 0) return '';
  const reasons = new Set(changes.map(({ kind }) => ADJUSTMENT_LABELS[kind]));
  return [`was ${formatMoney(basePrice, currency)}`, ...reasons].join(' · ');
}

/** "Rounding, surcharges and tips" */
export function adjustmentsCaption(kinds: readonly (LineKind | undefined)[]): string {
  const names = BILL_LINES.flatMap(([kind, one, several]) => {
    const count = kinds.filter((other) => other === kind).length;
    return count === 0 ? [] : [count === 1 ? one : several];
  });
  const last = names.pop() ?? '';
  const caption = names.length > 0 ? `${names.join(', ')} and ${last}` : last;
  return caption.slice(0, 1) + caption.slice(1).toLowerCase();
}

import { formatCents } from '@/money/money';

/** "$1,234,567.89" finds no room beside buttons, names or a stamp: it would be tiny there. */
export const isLongAmount = (cents: number, currency: string): boolean =>
  formatCents(cents, currency).length > 12;

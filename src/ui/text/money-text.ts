import { formatMoney } from '@/money/money';

/**
 * An amount as `Money` shows it, with the index of its decimal point: "−" (a true minus) or, when signed, "+" in
 * front, and no sign for anything under half a cent.
 */
export function moneyText(
  amount: number,
  currency?: string,
  signed = false,
): { text: string; point: number } {
  const nearZero = Math.abs(amount) < 0.005;
  const sign = nearZero ? '' : amount < 0 ? '−' : signed ? '+' : '';
  const text = sign + formatMoney(Math.abs(amount), currency);
  return { text, point: text.lastIndexOf('.') };
}

import { useRef } from 'react';
import { nextPriceText } from '@/money/money';

/** What an amount field does with each text that is typed or pasted: `onChangeText` gets prices, or the way to one. */
export function usePriceTyping(
  value: string,
  onChangeText: (text: string) => void,
  signed = false,
): (typed: string) => void {
  /** The text whose point was typed as a comma: a third digit makes it one that groups thousands. */
  const withComma = useRef<string | null>(null);
  return (typed) => {
    const text = withComma.current === value ? typed.replace('.', ',') : typed;
    const next = nextPriceText(value, text, signed);
    withComma.current = text.includes(',') && next.includes('.') ? next : null;
    if (next !== value) onChangeText(next);
  };
}

import { useRef } from 'react';
import { nextPriceText } from '@/money/money';

/** What an amount field does with each text that is typed or pasted: `onChangeText` gets prices, or the way to one. */
export function usePriceTyping(
  value: string,
  onChangeText: (text: string) => void,
  signed = false,
): (typed: string) => void {
  /** The text in the field by its keys: a comma is a point, but for as long as it groups thousands. */
  const shown = useRef({ text: '', keys: '' });
  return (typed) => {
    const keys = shown.current.text === value ? shown.current.keys : value;
    const pressed =
      typed.slice(0, -1) === value
        ? keys + typed.slice(-1)
        : typed === value.slice(0, -1)
          ? keys.slice(0, -1)
          : null;
    const byKeys = pressed === null ? value : nextPriceText(value, pressed, signed);
    const text = byKeys === value ? nextPriceText(value, typed, signed) : byKeys;
    if (text === value) return;
    shown.current = { text, keys: pressed ?? text };
    onChangeText(text);
  };
}

import { useWindowDimensions } from 'react-native';
import { useLargeLetters } from '@/ui/base/font-scale';
import { isLongAmount } from '../long-amount';

/** On screens below this width a sum finds no room beside the buttons. */
const NARROW = 360;

/** Whether name and sum of a payment take the line, and its buttons stand below. */
export function useButtonsBelow(cents: number, currency: string): boolean {
  const { width } = useWindowDimensions();
  const largeLetters = useLargeLetters();
  return largeLetters || width < NARROW || isLongAmount(cents, currency);
}

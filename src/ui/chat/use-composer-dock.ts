import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { space } from '../base/tokens';

/** What a composer leaves between itself and the keyboard. */
const GAP = space[3];

/**
 * How a composer stands at the bottom of the screen: `rest` is the room under it while the keyboard is closed;
 * while that is open, the composer goes down by `lift`, so that only a small gap is left.
 */
export function useComposerDock(): { rest: number; lift: number } {
  const { bottom } = useSafeAreaInsets();
  const rest = Math.max(bottom, GAP);
  return { rest, lift: rest - GAP };
}

import type { PressableProps } from 'react-native';
import { isAndroid } from '../base/tokens';

const CHOICES: readonly (string | undefined)[] = ['checkbox', 'radio', 'switch', 'tab', 'menuitem'];

type Key = { key: string; repeat?: boolean; target: unknown; currentTarget: unknown; preventDefault(): void };

/** In browsers the space bar presses only what is a button; this lets it press choices too. */
export function spaceKey(role: string | undefined, { onPress, disabled }: PressableProps) {
  if (isAndroid || disabled || !CHOICES.includes(role)) return null;
  return {
    onKeyDown: (event: Key) => {
      if (event.key !== ' ' || event.target !== event.currentTarget) return;
      event.preventDefault();
      if (!event.repeat) onPress?.(event as never);
    },
  };
}

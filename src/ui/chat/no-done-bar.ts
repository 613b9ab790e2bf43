import { useEffect, useRef } from 'react';
import type { TextInputProps } from 'react-native';
import { createSignal } from '@/platform/signal';

/** The height of a bar above the keyboard that ends typing. */
export const DONE_BAR_HEIGHT = 44;

const inputs = new Set<object>();
const changed = createSignal();

/** The text inputs that want no such bar, since they have a send button of their own. */
export const noDoneBar = {
  wanted: () => inputs.size > 0,
  onChange: changed.listen,
};

function ask(input: object, wants: boolean): void {
  if (inputs.has(input) === wants) return;
  if (wants) inputs.add(input);
  else inputs.delete(input);
  changed.raise();
}

/** A press that brings no focus stops asking after this time. */
const PRESS_MS = 600;

type Handlers = Required<Pick<TextInputProps, 'onPressIn' | 'onPressOut' | 'onFocus' | 'onBlur'>>;

/** Handlers for a text input that keep the bar away while it is in use, from the first touch on. */
export function useNoDoneBar(own: Pick<TextInputProps, 'onFocus' | 'onBlur'> = {}): Handlers {
  const input = useRef({
    focused: false,
    timer: undefined as ReturnType<typeof setTimeout> | undefined,
  }).current;
  useEffect(
    () => () => {
      clearTimeout(input.timer);
      ask(input, false);
    },
    [input],
  );

  return {
    onPressIn() {
      clearTimeout(input.timer);
      ask(input, true);
    },
    onPressOut() {
      clearTimeout(input.timer);
      input.timer = setTimeout(() => input.focused || ask(input, false), PRESS_MS);
    },
    onFocus(event) {
      input.focused = true;
      ask(input, true);
      own.onFocus?.(event);
    },
    onBlur(event) {
      input.focused = false;
      clearTimeout(input.timer);
      ask(input, false);
      own.onBlur?.(event);
    },
  };
}

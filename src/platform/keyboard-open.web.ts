import { useEffect, useState } from 'react';

/** A press on a button takes the focus first: until it is over, nothing may come up under the finger. */
const PRESS_MS = 400;

/** Browsers don't tell of their keyboard: it is up while somebody types. */
export function useKeyboardOpen(): boolean {
  const [open, setOpen] = useState(false);
  useEffect(() => {
    let closing: ReturnType<typeof setTimeout> | undefined;
    const focused = ({ target }: FocusEvent) => {
      if (!(target instanceof HTMLElement) || !target.matches('input, textarea')) return;
      clearTimeout(closing);
      setOpen(true);
    };
    const left = () => {
      clearTimeout(closing);
      closing = setTimeout(() => setOpen(false), PRESS_MS);
    };
    document.addEventListener('focusin', focused);
    document.addEventListener('focusout', left);
    return () => {
      clearTimeout(closing);
      document.removeEventListener('focusin', focused);
      document.removeEventListener('focusout', left);
    };
  }, []);
  return open;
}

import { type RefObject, useEffect, useRef } from 'react';

/**
 * For browsers alone. The focus goes along with the user: to a page that comes to the front, which screen readers then
 * call by its name or else its first heading, and on the way back to where it was on that page. Otherwise the keyboard
 * would begin anew each time, and nobody who can't see it would hear of the change.
 */
export function usePageFocus(page: RefObject<HTMLElement | null>, inFront: boolean, name?: string): void {
  const last = useRef<HTMLElement | null>(null);

  useEffect(() => {
    const box = page.current!;
    const note = ({ target }: FocusEvent) => {
      last.current = target === box ? null : (target as HTMLElement);
    };
    box.addEventListener('focusin', note);
    return () => box.removeEventListener('focusin', note);
  }, [page]);

  useEffect(() => {
    if (!inFront) return;
    const frame = requestAnimationFrame(() => {
      if (!isFocusFree()) return;
      const before = last.current;
      // A text field would bring up a phone's keyboard.
      if (before?.isConnected && !before.matches('input, textarea')) before.focus({ preventScroll: true });
      else if (page.current) focusPage(page.current, name);
    });
    return () => cancelAnimationFrame(frame);
  }, [page, inFront, name]);
}

/** Nothing that can be reached has the focus. Nobody is moved about before they have done anything. */
export function isFocusFree(): boolean {
  const active = document.activeElement;
  const isTaken = active !== null && active !== document.body && !active.closest('[inert]');
  return !isTaken && navigator.userActivation?.hasBeenActive === true;
}

/** Not one of a step or page beside the one that shows. */
const HEADING = ':is(h1, h2, h3, [role=heading]):not([inert] *)';

function focusPage(page: HTMLElement, name?: string): void {
  const callByHeading = () => {
    const heading = page.querySelector(HEADING)?.textContent;
    if (heading) page.ariaLabel = heading;
  };
  // It may come only with the page's data.
  const observer = new MutationObserver(callByHeading);
  if (!name) {
    callByHeading();
    observer.observe(page, { childList: true, subtree: true });
  }
  focusOnText(page, () => {
    observer.disconnect();
    if (!name) page.ariaLabel = null;
  });
}

/** Gives the focus to what is no control, until it goes on; a press on it must not take the focus back. */
export function focusOnText(element: HTMLElement, onBlur?: () => void): void {
  element.tabIndex = -1;
  element.style.outline = 'none';
  element.style.boxShadow = 'none';
  element.focus({ preventScroll: true });
  element.addEventListener(
    'blur',
    () => {
      element.removeAttribute('tabindex');
      onBlur?.();
    },
    { once: true },
  );
}

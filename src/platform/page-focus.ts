import { type RefObject, useEffect, useRef } from 'react';

/**
 * For browsers alone. The focus goes along with the user: to a page that comes to the front, which screen readers then
 * call by its first heading, and on the way back to where it was on that page. Otherwise the keyboard would begin anew
 * each time, and nobody who can't see it would hear of the change.
 */
export function usePageFocus(page: RefObject<HTMLElement | null>, inFront: boolean): void {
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
    // Nobody is moved about before they have done anything.
    if (!inFront || !navigator.userActivation?.hasBeenActive) return;
    const frame = requestAnimationFrame(() => {
      const active = document.activeElement;
      if (active && active !== document.body && !active.closest('[inert]')) return;
      const before = last.current;
      // A text field would bring up a phone's keyboard.
      if (before?.isConnected && !before.matches('input, textarea')) before.focus({ preventScroll: true });
      else if (page.current) focusPage(page.current);
    });
    return () => cancelAnimationFrame(frame);
  }, [page, inFront]);
}

function focusPage(page: HTMLElement): void {
  const heading = page.querySelector('h1, h2, h3, [role=heading]')?.textContent;
  page.tabIndex = -1;
  if (heading) page.ariaLabel = heading;
  page.style.outline = 'none';
  page.style.boxShadow = 'none';
  page.focus({ preventScroll: true });
  // A press on its plain ground must not take the focus to it.
  page.addEventListener(
    'blur',
    () => {
      page.removeAttribute('tabindex');
      page.ariaLabel = null;
    },
    { once: true },
  );
}

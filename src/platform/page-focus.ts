import { type RefObject, useEffect, useRef } from 'react';
import { isAssisted } from './assisted';

/** The id of what the sheets within a screen lie over: the whole app but its toasts. */
export const BEHIND_SHEETS = 'behind-sheets';

/** The id of what a sheet says besides its title, to be read out when it opens. */
export const SHEET_WORDS = 'sheet-words';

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

  useEffect(() => keepPlace(page.current!), [page]);

  useEffect(() => {
    if (!inFront) return;
    const frame = requestAnimationFrame(() => {
      if (!isFocusFree()) return;
      const before = last.current;
      // A text field would bring up a phone's keyboard.
      if (before?.isConnected && !before.matches('input, textarea')) before.focus({ preventScroll: true });
      // What is no control may not take it a second time.
      if (isFocusFree() && page.current) focusPage(page.current, name);
    });
    return () => cancelAnimationFrame(frame);
  }, [page, inFront, name]);
}

/** A header that follows the page has done so by then. */
const HEADER_FOLLOWS_MS = 300;

/**
 * A browser scrolls to what the keyboard comes to, but leaves it under a bar that stands over the end of the page,
 * behind what has been drawn up over a header, or for the most part beside the window. What stands in one box with it
 * belongs to it. On a low window a header covers the middle too, and in a list that begins at the bottom its end is the
 * start.
 */
function bringOut(element: HTMLElement, places: ScrollLogicalPosition[] = ['center', 'end', 'start']): void {
  const [block, ...others] = places;
  if (!block || element.tabIndex < 0 || !element.matches(':focus-visible') || isSeen(element)) return;
  element.scrollIntoView({ block, inline: 'center' });
  setTimeout(() => bringOut(element, others), HEADER_FOLLOWS_MS);
}

function isSeen(element: HTMLElement): boolean {
  const { x, y, width, height } = element.getBoundingClientRect();
  const middle = { x: x + width / 2, y: y + height / 2 };
  const shown = document.elementFromPoint(middle.x, middle.y);
  return shown?.contains(element) || element.parentElement?.contains(shown) === true;
}

/** A step or sheet that comes in place of the pressed button takes the focus itself within this time. */
const PLACE_FREE_MS = 500;
/** Nobody wants to hear more than this many characters at once. */
const LONGEST_PLACE = 400;

/** An element, and what stood beside it when the focus came into it. */
type Place = { element: HTMLElement; before: Element | null; next: Element | null };

/**
 * A button that goes once it has done its work would take the focus along. What it stood in gets it then, and so the
 * outcome is read out; where a row of a list has gone, the one that has come instead does, or else the next. A button
 * that takes no presses while it works has it back afterwards.
 */
export function keepPlace(page: HTMLElement): () => void {
  /** What has the focus, and what that stands in, from the inside out. */
  let places: Place[] = [];
  let timer: ReturnType<typeof setTimeout>;
  const note = ({ target }: FocusEvent) => {
    places = [];
    let element = target as HTMLElement | null;
    while (element && element !== page) {
      places.push({ element, before: element.previousElementSibling, next: element.nextElementSibling });
      element = element.parentElement;
    }
    requestAnimationFrame(() => bringOut(target as HTMLElement));
  };
  const forget = ({ target }: FocusEvent) =>
    // What goes may lose the focus first: when it takes no more presses, or while it fades out.
    void setTimeout(() => {
      const at = places[0]?.element;
      const isLeft = at === target && at !== document.activeElement && !isAskedOver(page);
      if (isLeft && at?.isConnected && !at.matches(':disabled')) places = [];
    }, PLACE_FREE_MS);
  const observer = new MutationObserver((changes) => {
    const at = places[0]?.element;
    if (!at) return;
    if (at.isConnected) {
      const isBack = changes.some(({ type, target }) => type === 'attributes' && target === at);
      if (isBack && at.matches('button:enabled') && isFocusFree()) at.focus({ preventScroll: true });
      return;
    }
    const left = places;
    places = [];
    clearTimeout(timer);
    timer = setTimeout(function take() {
      const place = toBeUsed(placeLeft(left));
      // On a slow network the button that has come instead is still at work, and takes no focus until it is done.
      if (isAskedOver(page) || place?.matches('[aria-busy=true]')) {
        timer = setTimeout(take, PLACE_FREE_MS);
        return;
      }
      const isFit = place && place.textContent.length <= LONGEST_PLACE && !place.closest('[inert]');
      if (!isFit || !isFocusFree()) return;
      if (place.tabIndex < 0) focusOnText(place);
      else place.focus({ preventScroll: true });
    }, PLACE_FREE_MS);
  });
  observer.observe(page, { childList: true, subtree: true, attributeFilter: ['disabled'] });
  page.addEventListener('focusin', note);
  page.addEventListener('focusout', forget);
  return () => {
    clearTimeout(timer);
    observer.disconnect();
    page.removeEventListener('focusin', note);
    page.removeEventListener('focusout', forget);
  };
}

/** For what goes by itself, like a toast: whoever was in it by keyboard is then back where they came from. */
export function giveFocusBack(box: HTMLElement): () => void {
  let before: EventTarget | null = null;
  const note = ({ relatedTarget }: FocusEvent) => {
    if (!box.contains(relatedTarget as Node | null)) before = relatedTarget;
  };
  box.addEventListener('focusin', note);
  return () => {
    box.removeEventListener('focusin', note);
    if (!isAssisted() || !box.contains(document.activeElement)) return;
    requestAnimationFrame(
      () => isFocusFree() && (before as HTMLElement | null)?.focus({ preventScroll: true }),
    );
  };
}

/** The focus is in a question over the page, and comes back with the answer. */
function isAskedOver(page: HTMLElement): boolean {
  const question = document.activeElement?.closest('[role="dialog"]');
  return !!question && !page.contains(question) && !page.closest(`[inert]:not(#${BEHIND_SHEETS})`);
}

/**
 * Where a choice has closed its options, the row that opens them is next to be used. What only listens for gestures has
 * no box of its own, and so can't take the focus; what it holds can.
 */
const toBeUsed = (place: HTMLElement | undefined) =>
  place?.querySelector<HTMLElement>(
    ':scope > [aria-expanded=false], :scope[style*="display: contents"] > *',
  ) ?? place;

function placeLeft(places: readonly Place[]): HTMLElement | undefined {
  const around = places.findIndex(({ element }) => element.isConnected && element.textContent);
  const list = places[around]?.element;
  const gone = places[around - 1];
  if (!list || !gone) return list;
  const next = gone.next?.isConnected ? gone.next : null;
  const here = next ? next.previousElementSibling : list.lastElementChild;
  const row = here === gone.before ? next : here;
  // A button that was working to the end is styled otherwise than the one that has come instead.
  const isNewButton = row === here && row?.tagName === 'BUTTON' && gone.element.tagName === 'BUTTON';
  return isNewButton || row?.className === gone.element.className ? (row as HTMLElement) : list;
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
    const heading = page.querySelector(HEADING);
    const words = heading?.ariaLabel || heading?.textContent;
    if (words) page.ariaLabel = words;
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

import type * as phone from './held-press';

/** The click that follows comes within this time of the lifted finger. */
const CLICK_MS = 50;

/**
 * Until the finger lifts, a browser neither scrolls by it nor presses what lies under it. That ends by itself: nothing
 * could be pressed any more if it were left to the caller, whose gesture may be gone by then.
 */
export const holdPress: typeof phone.holdPress = () => {
  const held = new AbortController();
  const listening = { capture: true, signal: held.signal };
  const stop = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  const keepPage = (event: Event) => event.cancelable && event.preventDefault();
  const lift = () => setTimeout(() => held.abort(), CLICK_MS);
  window.addEventListener('click', stop, listening);
  window.addEventListener('touchmove', keepPage, { ...listening, passive: false });
  window.addEventListener('pointerup', lift, listening);
  window.addEventListener('pointercancel', lift, listening);
};

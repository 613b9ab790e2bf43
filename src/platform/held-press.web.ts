import type * as phone from './held-press';

/** The click that follows comes within this time of the lifted finger. */
const CLICK_MS = 50;

/** Until it is called off, a browser neither scrolls by the finger that rests on something nor presses what lies under it. */
export const holdPress: typeof phone.holdPress = () => {
  const stop = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  const keepPage = (event: Event) => event.cancelable && event.preventDefault();
  window.addEventListener('click', stop, true);
  window.addEventListener('touchmove', keepPage, { capture: true, passive: false });
  return () => {
    window.removeEventListener('touchmove', keepPage, true);
    setTimeout(() => window.removeEventListener('click', stop, true), CLICK_MS);
  };
};

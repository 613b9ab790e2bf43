import { router } from 'expo-router';

/** A second press comes before the screen that the first one opens is drawn, which can take a slow phone a while. */
const SAME_PLACE_MS = 500;
/** A way back is over sooner, and people do go back several screens in a row. */
const BACK_MS = 100;

let opened = true;

/** Whether anything has been opened since the start: until then, only a link's tabs lie behind its screen. */
export const hasOpenedScreens = (): boolean => opened;

/** Makes a double press open a screen once and go back once, for the whole app. */
export function navigateOncePerPress(now = () => performance.now()): void {
  const { push, back } = router;
  opened = false;
  let last = { place: '', at: Number.NEGATIVE_INFINITY };
  let wentBackAt = Number.NEGATIVE_INFINITY;

  router.push = (href, options) => {
    const place = JSON.stringify(href);
    const at = now();
    if (place === last.place && at - last.at < SAME_PLACE_MS) return;
    last = { place, at };
    opened = true;
    push(href, options);
  };
  router.back = () => {
    const at = now();
    if (at - wentBackAt < BACK_MS) return;
    wentBackAt = at;
    // Whoever is back may well open the same screen again.
    last.place = '';
    back();
  };
}

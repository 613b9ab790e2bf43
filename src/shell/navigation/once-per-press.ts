import { router } from 'expo-router';

/** A second press comes before the screen that the first one opens is drawn, which can take a slow phone a while. */
const SAME_PLACE_MS = 500;
/** A way back is over sooner, and people do go back several screens in a row. */
const BACK_MS = 100;

/** Makes a double press open a screen once and go back once, for the whole app. */
export function navigateOncePerPress(now = () => performance.now()): void {
  const { push, back } = router;
  let opened = { place: '', at: Number.NEGATIVE_INFINITY };
  let wentBackAt = Number.NEGATIVE_INFINITY;

  router.push = (href, options) => {
    const place = JSON.stringify(href);
    const at = now();
    if (place === opened.place && at - opened.at < SAME_PLACE_MS) return;
    opened = { place, at };
    push(href, options);
  };
  router.back = () => {
    const at = now();
    if (at - wentBackAt < BACK_MS) return;
    wentBackAt = at;
    // Whoever is back may well open the same screen again.
    opened.place = '';
    back();
  };
}

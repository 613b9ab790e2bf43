import type { Page } from 'playwright-core';

/** More than half a second of a phone's screen, and on a busy machine as much more as it needs. */
const FRAMES = 45;
const LIMIT_MS = 60_000;

/** Waits until nothing has come, gone, moved or scrolled on a page for so many frames. */
export async function comesToRest(page: Page, frames = FRAMES): Promise<void> {
  await quiet(page, { frames, attributes: true });
}

/** Waits until nothing comes or goes any more, whatever moves for ever. */
export async function isComplete(page: Page): Promise<void> {
  await quiet(page, { frames: FRAMES, attributes: false });
}

function quiet(page: Page, watched: { frames: number; attributes: boolean }): Promise<void> {
  return page.evaluate(
    ({ frames, attributes, limit }) =>
      new Promise<void>((resolve, reject) => {
        let left = frames;
        const startAnew = () => {
          left = frames;
        };
        const watch = new MutationObserver(startAnew);
        watch.observe(document.body, { subtree: true, childList: true, characterData: true, attributes });
        document.addEventListener('scroll', startAnew, true);
        const end = performance.now() + limit;
        const onFrame = () => {
          left -= 1;
          if (left > 0 && performance.now() < end) return void requestAnimationFrame(onFrame);
          watch.disconnect();
          document.removeEventListener('scroll', startAnew, true);
          if (left > 0) reject(new Error('The page never comes to rest.'));
          else resolve();
        };
        requestAnimationFrame(onFrame);
      }),
    { ...watched, limit: LIMIT_MS },
  );
}

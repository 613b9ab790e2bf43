/** The longest that work waiting for an idle moment is held back. */
const IDLE_TIMEOUT_MS = 500;

type IdleHost = {
  requestIdleCallback?: (work: () => void, options: { timeout: number }) => number;
  cancelIdleCallback?: (handle: number) => void;
};

/** Runs work once the app is idle, and at most half a second later. It never runs after `cancel`. */
export function afterInteractions(work: () => void, host: IdleHost = globalThis): { cancel: () => void } {
  let over = false;
  const run = () => {
    if (over) return;
    over = true;
    work();
  };

  const { requestIdleCallback, cancelIdleCallback } = host;
  if (requestIdleCallback && cancelIdleCallback) {
    const handle = requestIdleCallback.call(host, run, { timeout: IDLE_TIMEOUT_MS });
    return {
      cancel() {
        over = true;
        cancelIdleCallback.call(host, handle);
      },
    };
  }
  const timer = setTimeout(run, 0);
  return {
    cancel() {
      over = true;
      clearTimeout(timer);
    },
  };
}

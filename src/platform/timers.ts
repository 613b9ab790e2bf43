export type Timer = ReturnType<typeof setTimeout>;

/** The platform's timers, for what can also be given others. */
export const realTimers = {
  set: (run: () => void, ms: number): Timer => setTimeout(run, ms),
  // Browsers refuse their own function as a method of another object.
  clear: (timer: Timer): void => clearTimeout(timer),
};

/** The step runs at once, then again after each pause in which it was asked for. */
export function atMostEvery(pauseMs: number, step: () => void): () => void {
  let resting = false;
  let asked = false;
  const run = () => {
    asked = false;
    resting = true;
    setTimeout(() => {
      resting = false;
      if (asked) run();
    }, pauseMs);
    step();
  };
  return () => {
    if (resting) asked = true;
    else run();
  };
}

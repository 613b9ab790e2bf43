export type Timer = ReturnType<typeof setTimeout>;

/** The platform's timers, for what can also be given others. */
export const realTimers = {
  set: (run: () => void, ms: number): Timer => setTimeout(run, ms),
  // Browsers refuse their own function as a method of another object.
  clear: (timer: Timer): void => clearTimeout(timer),
};

/** Each time that it is asked for, the step runs: at once, or when the pause after the last time is over. */
export function atMostEvery(pauseMs: number, step: () => void) {
  let pause: Timer | null = null;
  let asked = false;
  const run = () => {
    asked = false;
    pause = setTimeout(() => {
      pause = null;
      if (asked) run();
    }, pauseMs);
    step();
  };
  return {
    request(): void {
      if (pause) asked = true;
      else run();
    },
    cancel: () => clearTimeout(pause ?? undefined),
  };
}

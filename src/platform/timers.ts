export type Timer = ReturnType<typeof setTimeout>;

/** The platform's timers, for what can also be given others. */
export const realTimers = {
  set: (run: () => void, ms: number): Timer => setTimeout(run, ms),
  // Browsers refuse their own function as a method of another object.
  clear: (timer: Timer): void => clearTimeout(timer),
};

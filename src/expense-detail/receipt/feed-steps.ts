const STEPS = 22;
const STEP_MS = 46;
/** The last steps slow down by this much in all. */
const SLOWING_MS = 70;
const EVEN_STEPS = Math.floor(STEPS * 0.8);
/** A tick is felt at the start of every such step. */
const TICK_EVERY = 3;

/** The paper goes a little too far, and springs back. */
export const OVERSHOOT = 2;

/** How a receipt is fed down like from a till: where each step ends, as the part of the way still to go. */
export const FEED = Array.from({ length: STEPS }, (_, index) => {
  const step = index + 1;
  const slowing = Math.max(0, step - EVEN_STEPS) / (STEPS - EVEN_STEPS);
  return { left: 1 - step / STEPS, ms: STEP_MS + SLOWING_MS * slowing };
});

const startOf = (step: number) => FEED.slice(0, step - 1).reduce((sum, { ms }) => sum + ms, 0);

/** Milliseconds after the start. */
export const FEED_END = startOf(STEPS + 1);
export const FEED_TICKS = Array.from({ length: Math.floor(STEPS / TICK_EVERY) }, (_, index) =>
  startOf((index + 1) * TICK_EVERY),
);

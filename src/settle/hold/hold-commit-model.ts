import { clamp01 } from '@/ui/base/clamp01';

/** How far a hold has filled its control, from 0 to 1. The functions also run on the UI thread. */

/** A hold of this length fills an empty control. */
export const HOLD_MS = 1000;
/** It empties faster than it fills. */
const DRAIN_SPEED = 2.5;
/** Where a light tick is felt on the way. */
const HOLD_TICKS = [0.25, 0.5, 0.75] as const;
/** From here on the fill lies under the label. */
export const INK_AT = 0.5;

/** The milliseconds that a hold still needs. */
export function holdMs(from: number): number {
  'worklet';
  return (1 - clamp01(from)) * HOLD_MS;
}

/** The milliseconds until it is empty after letting go. */
export function drainMs(from: number): number {
  'worklet';
  return (clamp01(from) * HOLD_MS) / DRAIN_SPEED;
}

export function ticksCrossed(before: number, now: number): number {
  'worklet';
  return HOLD_TICKS.filter((tick) => before < tick && tick <= now).length;
}

/** Keeps a value between 0 and 1, also on the UI thread. */
export function clamp01(value: number): number {
  'worklet';
  return Math.min(1, Math.max(0, value));
}

/** Above this scale a caption shrinks; below it, it breaks in two if that leaves it larger. */
const LINE_BREAK_BELOW = 0.85;

/** How a caption fits its card: its size, and at which of its "·" it breaks into two lines. */
export type LineFit = { scale: number; breakAt: number | null };

export function lineFitScale(width: number, available: number): number | null {
  if (!(width > 0 && available > 0)) return null;
  if (width <= available) return 1;
  const margin = Math.max(2, 0.02 * available);
  return Math.max(0, Math.floor((1000 * (available - margin)) / width) / 1000);
}

/** `segments` are the widths of what stands between the separators; null while something is not measured yet. */
export function lineFit(lineWidth: number, segments: readonly number[], available: number): LineFit | null {
  const scale = lineFitScale(lineWidth, available);
  if (scale === null) return null;
  const whole: LineFit = { scale, breakAt: null };
  const gaps = segments.length - 1;
  if (scale >= LINE_BREAK_BELOW || gaps < 1) return whole;
  if (!segments.every((width) => width >= 0)) return null;

  const separator = Math.max(0, (lineWidth - sum(segments)) / gaps);
  const longerLine = (breakAt: number) =>
    Math.max(
      sum(segments.slice(0, breakAt + 1)) + breakAt * separator,
      sum(segments.slice(breakAt + 1)) + (gaps - breakAt - 1) * separator,
    );
  let best = 0;
  for (let at = 1; at < gaps; at += 1) if (longerLine(at) < longerLine(best)) best = at;
  const broken = lineFitScale(longerLine(best), available);
  return broken !== null && broken > scale ? { scale: broken, breakAt: best } : whole;
}

const sum = (widths: readonly number[]) => widths.reduce((total, width) => total + width, 0);

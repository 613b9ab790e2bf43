const STEPS = 32;

/** How long the line of an arrow is, rounded up: its path is one curve with two control points. */
export function curveLength(d: string): number {
  const [x0, y0, x1, y1, x2, y2, x3, y3] = (d.match(/-?\d+(\.\d+)?/g) ?? []).map(Number);
  if (y3 === undefined) return 0;
  const at = (t: number, a: number, b: number, c: number, end: number) =>
    (1 - t) ** 3 * a + 3 * (1 - t) ** 2 * t * b + 3 * (1 - t) * t ** 2 * c + t ** 3 * end;
  let length = 0;
  let [x, y] = [x0!, y0!];
  for (let step = 1; step <= STEPS; step++) {
    const nextX = at(step / STEPS, x0!, x1!, x2!, x3!);
    const nextY = at(step / STEPS, y0!, y1!, y2!, y3);
    length += Math.hypot(nextX - x, nextY - y);
    [x, y] = [nextX, nextY];
  }
  return Math.ceil(length) + 1;
}

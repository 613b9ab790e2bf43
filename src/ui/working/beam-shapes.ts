/**
 * A gradient that turns about a point, in degrees clockwise from the top: its opacity rises to `alpha`, holds,
 * and falls.
 */
export type ConicLobe = {
  rise: readonly [number, number];
  fall: readonly [number, number];
  alpha: number;
};

export type Wedge = { from: number; to: number; alpha: number };

/**
 * The lobe in so many steps of opacity. Each wedge lies on the wider one before it, so that none meets another
 * edge to edge, where a thin line would show.
 */
export function conicWedges({ rise, fall, alpha }: ConicLobe, steps: number): Wedge[] {
  const step = alpha / steps;
  return Array.from({ length: steps }, (_, i) => {
    const part = smooth((i + 0.5) / steps);
    return {
      from: rise[0] + (rise[1] - rise[0]) * part,
      to: fall[1] - (fall[1] - fall[0]) * part,
      alpha: step / (1 - i * step),
    };
  });
}

/** Where, on the way up a soft slope, a height is reached. */
function smooth(height: number): number {
  return Math.acos(1 - 2 * height) / Math.PI;
}

/** A piece of the pie, clockwise between two angles. */
export function wedgePath(cx: number, cy: number, radius: number, from: number, to: number): string {
  const at = (angle: number) => {
    const turn = (angle / 180) * Math.PI;
    return `${round(cx + radius * Math.sin(turn))} ${round(cy - radius * Math.cos(turn))}`;
  };
  const large = to - from > 180 ? 1 : 0;
  return `M ${round(cx)} ${round(cy)} L ${at(from)} A ${round(radius)} ${round(radius)} 0 ${large} 1 ${at(to)} Z`;
}

export function roundedRectPath(x: number, y: number, width: number, height: number, corner: number): string {
  const r = Math.min(corner, width / 2, height / 2);
  const arc = (dx: number, dy: number) => (r > 0 ? `a ${r} ${r} 0 0 1 ${dx} ${dy}` : '');
  const across = width - 2 * r;
  const down = height - 2 * r;
  return [
    `M ${x + r} ${y} h ${across}`,
    arc(r, r),
    `v ${down}`,
    arc(-r, r),
    `h ${-across}`,
    arc(-r, -r),
    `v ${-down}`,
    arc(r, -r),
    'Z',
  ].join(' ');
}

/** How strong a shadow that falls inwards is, in each ring of one point from the edge on. */
export function insetShadowRamp(blur: number, spread: number): number[] {
  return Array.from({ length: blur + spread }, (_, i) => {
    const left = 1 - Math.max(0, i + 0.5 - spread) / blur;
    return left * left;
  });
}

const round = (value: number) => Math.round(value * 100) / 100;

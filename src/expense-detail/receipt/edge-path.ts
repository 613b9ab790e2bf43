/**
 * Computes the SVG outline of a torn edge, with half circles spaced evenly along one side.
 */
export const EDGE_HEIGHT = 12;
const NOTCH = 8;
const PITCH = 24;

/** The strip's outline, its notches along the paper's own end. */
export function edgePath(width: number, top: boolean): string {
  const [torn, straight, sweep] = top ? [0, EDGE_HEIGHT, 0] : [EDGE_HEIGHT, 0, 1];
  const notches = notchCentres(width).map(
    (centre) => `H${centre - NOTCH}A${NOTCH} ${NOTCH} 0 0 ${sweep} ${centre + NOTCH} ${torn}`,
  );
  return `M0 ${torn}${notches.join('')}H${width}V${straight}H0Z`;
}

export function notchCentres(width: number): number[] {
  const count = Math.max(1, Math.floor(width / PITCH));
  // Half the leftover width comes before the first pitch: at 318, 13 notches take 312, so the
  // first centre is 3 + 12 = 15.
  const first = (width - count * PITCH) / 2 + PITCH / 2;
  return Array.from({ length: count }, (_, index) => first + index * PITCH);
}

export const EDGE_HEIGHT = 12;
const NOTCH = 8;
const PITCH = 24;

/** The strip's outline, its notches along the top. */
export function edgePath(width: number): string {
  const notches = notchCentres(width).map(
    (centre) => `H${centre - NOTCH}A${NOTCH} ${NOTCH} 0 0 0 ${centre + NOTCH} 0`,
  );
  return `M0 0${notches.join('')}H${width}V${EDGE_HEIGHT}H0Z`;
}

export function notchCentres(width: number): number[] {
  const count = Math.max(1, Math.floor(width / PITCH));
  const first = (width - count * PITCH) / 2 + PITCH / 2;
  return Array.from({ length: count }, (_, index) => first + index * PITCH);
}

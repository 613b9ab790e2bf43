// What the drawn pictures share: numbers that come out the same at every drawing, light, shadow and materials.
import { seededRandom } from '@/money/seeded-random';

export type Random = ReturnType<typeof createRandom>;

/**
 * Each call of between moves the sequence on by one number, so the order of calls decides the
 * picture. With next() at 0.25, between(10, 20) gives 12.5.
 */
export function createRandom(seed: number) {
  const { next, pick } = seededRandom(seed);
  return { between: (from: number, to: number) => from + (to - from) * next(), pick };
}

/**
 * Calls draw in order from index 0, which callers with a shared generator depend on. A count of 0
 * gives an empty string.
 */
export const times = (count: number, draw: (index: number) => string): string =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');

/**
 * The content is scaled first, then turned about its own 0 0, then moved, so it should be drawn
 * around that point.
 */
export const at = (x: number, y: number, content: string, turn = 0, scale = 1): string =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${content}</g>`;

/** A point on a circle, in degrees from the right. */
export const around = (degrees: number, distance: number): [number, number] => [
  Math.cos((degrees * Math.PI) / 180) * distance,
  Math.sin((degrees * Math.PI) / 180) * distance,
];

/** A closed, slightly irregular round shape. */
export function blob(random: Random, radius: number, unevenness = 0.08, points = 12): string {
  // Uses one random number for each corner, 12 by default. A radius of 50 with an unevenness of
  // 0.2 puts the corners 40 to 60 from the centre.
  const corners = Array.from({ length: points }, (_, index) =>
    around((index * 360) / points, radius * random.between(1 - unevenness, 1 + unevenness)),
  );
  const middle = (a: [number, number], b: [number, number]) => `${(a[0] + b[0]) / 2} ${(a[1] + b[1]) / 2}`;
  // The corners are control points, and the curve passes through the middles between them.
  // Neighbouring pieces share their direction there, so the outline has no kinks. The last piece
  // wraps round to the first corner and ends where the path began.
  const path = corners.map((corner, index) => {
    const after = corners[(index + 1) % points]!;
    return `Q${corner[0]} ${corner[1]} ${middle(corner, after)}`;
  });
  return `M${middle(corners[points - 1]!, corners[0]!)}${path.join('')}Z`;
}

export const radial = (id: string, stops: [number, string, number?][], place = 'cx="36%" cy="30%" r="80%"') =>
  `<radialGradient id="${id}" ${place}>${stops
    .map(
      ([offset, color, opacity = 1]) =>
        `<stop offset="${offset}" stop-color="${color}" stop-opacity="${opacity}"/>`,
    )
    .join('')}</radialGradient>`;

export const linear = (
  id: string,
  stops: [number, string, number?][],
  place = 'x1="0" y1="0" x2="0" y2="1"',
) =>
  `<linearGradient id="${id}" ${place}>${stops
    .map(
      ([offset, color, opacity = 1]) =>
        `<stop offset="${offset}" stop-color="${color}" stop-opacity="${opacity}"/>`,
    )
    .join('')}</linearGradient>`;

/**
 * The area is widened by half the shape's size on each side, because the standard margin of a
 * tenth would cut a wide blur off in a straight line.
 */
export const blur = (id: string, amount: number) =>
  `<filter id="${id}" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="${amount}"/></filter>`;

export const shadow = (id: string, x: number, y: number, amount: number, opacity: number) =>
  `<filter id="${id}" x="-50%" y="-50%" width="200%" height="200%">
    <feDropShadow dx="${x}" dy="${y}" stdDeviation="${amount}" flood-color="#120a04" flood-opacity="${opacity}"/></filter>`;

/** The fine grain of a photo, over everything. */
export const grain = (width: number, height: number, opacity = 0.1) => `
  <filter id="grain"><feTurbulence type="fractalNoise" baseFrequency="0.8" numOctaves="2" seed="4"/>
    <feColorMatrix values="0 0 0 0 0.5  0 0 0 0 0.5  0 0 0 0 0.5  1.4 0 0 0 -0.35"/></filter>
  <rect width="${width}" height="${height}" filter="url(#grain)" opacity="${opacity}" style="mix-blend-mode: overlay"/>`;

/**
 * The path counts from the assets folder, and its ending picks the format: .webp, or else JPEG.
 * The size also sets the browser's viewport, so the SVG from draw has to match it.
 */
export type Picture = { file: string; width: number; height: number; draw: () => string };

import type { ConicLobe } from './beam-shapes';

type Rgb = readonly [number, number, number];

/** A soft spot of colour: its middle as parts of the box, its radii in points, its opacity in the middle. */
export type Blob = { x: number; y: number; rx: number; ry: number; alpha: number; rgb: Rgb };

export const MD_THEMES = {
  light: {
    brightness: 1,
    saturation: 1.15,
    innerOpacity: 0.8,
    strokeOpacity: 1,
    innerShadow: [242, 159, 5, 0.14],
  },
  dark: {
    brightness: 1.2,
    saturation: 1.1,
    innerOpacity: 0.7,
    strokeOpacity: 0.9,
    innerShadow: [255, 255, 255, 0.16],
  },
} as const;

/** In degrees clockwise from the top: the light's head is just after it, its tail trails behind. */
export const HIGHLIGHT: Record<keyof typeof MD_THEMES, ConicLobe> = {
  light: { rise: [-60, 0], fall: [10, 34], alpha: 0.12 },
  dark: { rise: [-60, 0], fall: [10, 34], alpha: 0.5 },
};

/** Hides all but the light. */
export const coverStops = (): ConicLobe => ({ rise: [14, 62], fall: [200, 340], alpha: 1 });

const SAFFRON: Rgb = [242, 159, 5];
const CORAL: Rgb = [240, 98, 74];
const PLUM: Rgb = [140, 84, 190];
const TEAL: Rgb = [38, 150, 122];

export const innerBlobs = (): Blob[] => [
  { x: 0.08, y: 0.1, rx: 110, ry: 60, alpha: 0.5, rgb: SAFFRON },
  { x: 0.5, y: 0, rx: 120, ry: 50, alpha: 0.45, rgb: CORAL },
  { x: 0.95, y: 0.15, rx: 110, ry: 60, alpha: 0.45, rgb: PLUM },
  { x: 0.9, y: 0.95, rx: 110, ry: 60, alpha: 0.45, rgb: TEAL },
  { x: 0.45, y: 1, rx: 120, ry: 50, alpha: 0.5, rgb: SAFFRON },
  { x: 0.05, y: 0.9, rx: 110, ry: 60, alpha: 0.45, rgb: CORAL },
];

export const ringBlobs = (): Blob[] =>
  innerBlobs().map((blob) => ({ ...blob, rx: blob.rx * 1.3, ry: blob.ry * 1.3, alpha: 0.95 }));

/** How far the glow reaches in from each edge. */
export const EDGE_MASK_PX = 22;
export const INNER_SHADOW = { blur: 12, spread: 1 };

export const BEAM_LAP_MS = 3200;
export const FADE_IN_MS = 500;
export const FADE_OUT_MS = 400;

/** How far the tints drift to either side, in degrees of hue, and how long there and back takes. */
export const HUE_RANGE = 12;
const HUE_DRIFT_MS = 9000;

export function hueAt(clock: number): number {
  'worklet';
  return HUE_RANGE * Math.sin((clock / HUE_DRIFT_MS) * 2 * Math.PI);
}

/** The opacities of three layers tinted by -HUE_RANGE, 0 and HUE_RANGE that together show a hue between. */
export function hueWeights(hue: number): readonly [number, number, number] {
  'worklet';
  const side = Math.min(1, Math.abs(hue) / HUE_RANGE);
  // Square roots, since two layers at half their opacity cover less than one at its whole.
  const outer = Math.sqrt(side);
  return [hue < 0 ? outer : 0, Math.sqrt(1 - side), hue > 0 ? outer : 0];
}

type Matrix = readonly [Rgb, Rgb, Rgb];

/** Turns the hue and scales saturation and brightness, as the filters of CSS do. */
export function filterMatrix(hue: number, brightness: number, saturation: number): Matrix {
  const cos = Math.cos((hue / 180) * Math.PI) * saturation;
  const sin = Math.sin((hue / 180) * Math.PI) * saturation;
  const row = (own: number, turn: Rgb): Rgb => {
    const part = (i: number) =>
      brightness * (LUMA[i]! + cos * ((i === own ? 1 : 0) - LUMA[i]!) + sin * turn[i]!);
    return [part(0), part(1), part(2)];
  };
  return [row(0, [-0.213, -0.715, 0.928]), row(1, [0.143, 0.14, -0.283]), row(2, [-0.787, 0.715, 0.072])];
}

const LUMA: Rgb = [0.213, 0.715, 0.072];

export function filteredHex(rgb: Rgb, matrix: Matrix): string {
  const channels = matrix.map((row) => {
    const value = row[0] * rgb[0] + row[1] * rgb[1] + row[2] * rgb[2];
    return Math.round(Math.min(255, Math.max(0, value)))
      .toString(16)
      .padStart(2, '0');
  });
  return `#${channels.join('')}`;
}

/** For six-digit colours. */
export function isDarkSurface(color: string): boolean {
  const value = Number.parseInt(color.slice(1), 16);
  return ((value >> 16) * LUMA[0] + ((value >> 8) & 255) * LUMA[1] + (value & 255) * LUMA[2]) / 255 < 0.5;
}

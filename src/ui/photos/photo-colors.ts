/**
 * The colour that stands for a person's photo, and what makes any colour readable and tellable from others.
 * The backend's function "photo-colour" runs this very file, so it imports nothing.
 */

/** Hue in degrees; saturation and lightness from 0 to 1. */
export type HslColour = { h: number; s: number; l: number };

type Rgb = [number, number, number];

/** Two colours nearer than this look alike. */
const NEAR = 12;

const LINE_SATURATION = 0.45;
const LINE_CONTRAST = { least: 3, most: 6.5 };
const LIGHTNESS_STEP = 0.01;

const isPhotoColour = (value: unknown): value is string =>
  typeof value === 'string' && /^#[0-9A-F]{6}$/.test(value);

/** From 1 for equal colours to 21 for black and white. */
export function contrast(a: string, b: string): number {
  const [dark, light] = [luminance(a), luminance(b)].sort((x, y) => x - y) as [number, number];
  return (light + 0.05) / (dark + 0.05);
}

/** The colour, darkened as little as it needs to stand out from the ground. */
export function deepen(colour: string, ground: string, ratio: number): string {
  const asked = colour.toUpperCase();
  if (contrast(asked, ground) >= ratio) return asked;
  const { h, s, l } = rgbToHsl(...rgbOf(asked));
  for (let step = 1; l - step * LIGHTNESS_STEP > 0; step++) {
    const darker = hslToHex({ h, s, l: l - step * LIGHTNESS_STEP });
    if (contrast(darker, ground) >= ratio) return darker;
  }
  return hslToHex({ h, s, l: 0 });
}

/** A line in the colour of somebody's photo, readable on the ground; null without such a colour. */
export function photoLine(photo: unknown, ground: string): string | null {
  if (!isPhotoColour(photo)) return null;
  const { h, s, l } = rgbToHsl(...rgbOf(photo));
  const colour = { h, s: Math.max(s, LINE_SATURATION), l };
  while (contrast(hslToHex(colour), ground) > LINE_CONTRAST.most && colour.l < 1) {
    colour.l = Math.min(colour.l + LIGHTNESS_STEP, 1);
  }
  return deepen(hslToHex(colour), ground, LINE_CONTRAST.least);
}

/** How far apart two colours look: the distance in CIELAB. */
export function deltaE(a: string, b: string): number {
  const [from, to] = [labOf(a), labOf(b)];
  return Math.hypot(from[0] - to[0], from[1] - to[1], from[2] - to[2]);
}

export const looksAlike = (a: string, b: string) => deltaE(a, b) < NEAR;

function rgbToHsl(r: number, g: number, b: number): HslColour {
  const [red, green, blue] = [r / 255, g / 255, b / 255];
  const max = Math.max(red, green, blue);
  const min = Math.min(red, green, blue);
  const l = (max + min) / 2;
  const range = max - min;
  if (range === 0) return { h: 0, s: 0, l };
  const s = Math.min(range / (1 - Math.abs(2 * l - 1)), 1);
  let sixth = (red - green) / range + 4;
  if (max === red) sixth = ((green - blue) / range) % 6;
  else if (max === green) sixth = (blue - red) / range + 2;
  return { h: (sixth * 60 + 360) % 360, s, l };
}

export function hslToHex({ h, s, l }: HslColour): string {
  const chroma = (1 - Math.abs(2 * l - 1)) * s;
  const sixth = (((h % 360) + 360) % 360) / 60;
  const second = chroma * (1 - Math.abs((sixth % 2) - 1));
  const sectors: Rgb[] = [
    [chroma, second, 0],
    [second, chroma, 0],
    [0, chroma, second],
    [0, second, chroma],
    [second, 0, chroma],
    [chroma, 0, second],
  ];
  const channels = sectors[Math.floor(sixth)]!.map((part) => {
    const value = Math.round(Math.min(Math.max(part + l - chroma / 2, 0), 1) * 255);
    return value.toString(16).padStart(2, '0');
  });
  return `#${channels.join('')}`.toUpperCase();
}

// The colour of a picture

/** The picture is looked at in at most this many cells a side. */
const GRID = 32;
const HUE_BINS = 24;

type Cell = HslColour & { weight: number; bin: number };

/**
 * The colour that the eye takes from a picture: of all strong hues the most common, the middle counting half, as
 * skin stands there. Pixels are red, green, blue and alpha, row after row. Null for grey and pale pictures.
 */
export function photoColour(pixels: ArrayLike<number>, width: number, height: number): string | null {
  if (width <= 0 || height <= 0 || pixels.length < width * height * 4) return null;
  const side = Math.min(GRID, width, height);
  const cells = colouredCells(pixels, width, height, side);

  const bins: number[] = new Array(HUE_BINS).fill(0);
  for (const { bin, weight } of cells) bins[bin]! += weight;
  const around = (bin: number) => [bin + HUE_BINS - 1, bin, bin + 1].map((index) => index % HUE_BINS);
  const peaks = bins.map((_, bin) => around(bin).reduce((sum, index) => sum + bins[index]!, 0));
  const highest = Math.max(...peaks);
  if (cells.length === 0 || highest < (4 * side * side) / 1024) return null;

  const window = around(peaks.indexOf(highest));
  return hslToHex(meanColour(cells.filter(({ bin }) => window.includes(bin))));
}

function colouredCells(pixels: ArrayLike<number>, width: number, height: number, side: number): Cell[] {
  const cells: Cell[] = [];
  for (let row = 0; row < side; row++) {
    for (let column = 0; column < side; column++) {
      const mean = meanOfCell(pixels, width, height, side, row, column);
      if (!mean) continue;
      const { h, s, l } = rgbToHsl(...mean);
      if (l < 0.1 || l > 0.93 || (1 - Math.abs(2 * l - 1)) * s < 0.08) continue;
      const fromCentre = Math.hypot(column + 0.5 - side / 2, row + 0.5 - side / 2);
      const weight = s * s * (fromCentre < 0.3 * side ? 0.5 : 1);
      cells.push({ h, s, l, weight, bin: Math.floor(h / (360 / HUE_BINS)) % HUE_BINS });
    }
  }
  return cells;
}

/** Null when at least half of the cell is transparent. */
function meanOfCell(
  pixels: ArrayLike<number>,
  width: number,
  height: number,
  side: number,
  row: number,
  column: number,
): Rgb | null {
  const edge = (index: number, size: number) => Math.floor((index * size) / side);
  const sum: Rgb = [0, 0, 0];
  let opaque = 0;
  let all = 0;
  for (let y = edge(row, height); y < edge(row + 1, height); y++) {
    for (let x = edge(column, width); x < edge(column + 1, width); x++) {
      const at = (y * width + x) * 4;
      all++;
      if (pixels[at + 3]! < 128) continue;
      opaque++;
      for (let channel = 0; channel < 3; channel++) sum[channel]! += pixels[at + channel]!;
    }
  }
  return opaque > all / 2 ? [sum[0] / opaque, sum[1] / opaque, sum[2] / opaque] : null;
}

/** Hues lie on a circle: the mean of 350 and 10 is 0. */
function meanColour(cells: Cell[]): HslColour {
  const total = cells.reduce((sum, { weight }) => sum + weight, 0);
  const mean = (of: (cell: Cell) => number) =>
    cells.reduce((sum, cell) => sum + cell.weight * of(cell), 0) / total;
  const angle = Math.atan2(
    mean(({ h }) => Math.sin((h * Math.PI) / 180)),
    mean(({ h }) => Math.cos((h * Math.PI) / 180)),
  );
  return { h: ((angle * 180) / Math.PI + 360) % 360, s: mean(({ s }) => s), l: mean(({ l }) => l) };
}

// Colour spaces

const rgbOf = (colour: string): Rgb => [1, 3, 5].map((at) => parseInt(colour.slice(at, at + 2), 16)) as Rgb;

const linear = (colour: string, threshold: number): Rgb =>
  rgbOf(colour).map((channel) => {
    const value = channel / 255;
    return value <= threshold ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  }) as Rgb;

function luminance(colour: string): number {
  const [r, g, b] = linear(colour, 0.03928);
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

function labOf(colour: string): Rgb {
  const [r, g, b] = linear(colour, 0.04045);
  const [x, y, z] = [
    (0.4124 * r + 0.3576 * g + 0.1805 * b) / 0.95047,
    0.2126 * r + 0.7152 * g + 0.0722 * b,
    (0.0193 * r + 0.1192 * g + 0.9505 * b) / 1.08883,
  ].map((t) => (t > 216 / 24389 ? Math.cbrt(t) : ((24389 / 27) * t + 16) / 116)) as Rgb;
  return [116 * y - 16, 500 * (x - y), 200 * (y - z)];
}

import { decode } from 'jpeg-js';
import { LEVEL, type Slant, slanted } from './slant';

/** A photo whose print can be had in any size, as a file for the recogniser: dark on white, whatever the light was. */
export type Print = {
  height: number;
  /** 1 is the size of the photo. Rows become level where it is known how they run once the photo is turned. */
  inScale: (scale: number, slant?: Slant, turn?: number) => Buffer;
};

/** How far around a spot the paper tells how bright it is there, in pixels of the print. */
const AROUND = 40;

/** No paper is as dark as this: it is a screen with light letters. */
const DARK = 100;

/** Paper that is as bright as this has more of it around; light letters of a screen have a dark ground. */
const BRIGHT = 180;

/** Null for all but JPEG files, as cameras make them. */
export function printOf(photo: Buffer): Print | null {
  const pixels = pixelsOf(photo);
  if (!pixels) return null;
  const { width, height } = pixels;
  const light = lightIn(pixels);
  const least = Math.max(DARK, light(0, 0, width, height));
  const isScreen = hasLightLetters(pixels, light);
  const noted = wayUp(photo);
  // Where the camera noted another, rows run another way in the recogniser's picture than in this one.
  const isUpright = (noted.at(-1) ?? 1) === 1;
  const inScale = (scale: number, slant = LEVEL, turn = 0): Buffer => {
    const [columns, rows] = [Math.round(width * scale), Math.round(height * scale)];
    const [x, y, around] = [width / columns, height / rows, AROUND / scale];
    // Enlarged, each pixel is a mean of those around it: letters keep their curves.
    const [wide, high] = [Math.max(1, x), Math.max(1, y)];
    const print = Buffer.alloc(columns * rows);
    for (let row = 0; row < rows; row++)
      for (let column = 0; column < columns; column++) {
        const level = { x: column * x - width / 2, y: row * y - height / 2 };
        const seen = isUpright ? slanted(level, slant, turn) : level;
        const left = Math.min(Math.max(0, seen.x + width / 2 + (x - wide) / 2), width - wide);
        const top = Math.min(Math.max(0, seen.y + height / 2 + (y - high) / 2), height - high);
        const ink = light(left, top, left + wide, top + high);
        const paper = light(left - around, top - around, left + around, top + around);
        const shade = Math.min(255, (255 * ink) / Math.max(paper, least));
        print[row * columns + column] = isScreen ? 255 - shade : shade;
      }
    return Buffer.concat([Buffer.from('P5\n#'), noted, Buffer.from(`\n${columns} ${rows}\n255\n`), print]);
  };
  return { height, inScale };
}

type Pixels = { width: number; height: number; data: Uint8Array };

/** Three numbers for each pixel, of which the first is its brightness. */
function pixelsOf(photo: Buffer): Pixels | null {
  try {
    return decode(photo, { useTArray: true, formatAsRGBA: false, colorTransform: false });
  } catch {
    return null;
  }
}

function hasLightLetters({ width, height, data }: Pixels, light: ReturnType<typeof lightIn>): boolean {
  let [letters, looks] = [0, 0];
  for (let y = 0; y < height; y += 4)
    for (let x = 0; x < width; x += 4, looks++) {
      const isBright = data[3 * (y * width + x)]! > BRIGHT;
      if (isBright && light(x - AROUND, y - AROUND, x + AROUND, y + AROUND) < DARK) letters++;
    }
  return letters > looks / 200;
}

/** The mean brightness of any part of a picture, also where it begins or ends within a pixel. */
function lightIn({ width, height, data }: Pixels) {
  const wide = width + 1;
  /** Of all that is above and left of each pixel's corner. */
  const sums = new Float64Array(wide * (height + 1));
  for (let y = 0; y < height; y++) {
    let row = 0;
    for (let x = 0; x < width; x++) {
      row += data[3 * (y * width + x)]!;
      sums[(y + 1) * wide + x + 1] = sums[y * wide + x + 1]! + row;
    }
  }
  const sum = (x: number, y: number): number => {
    const [column, row] = [Math.min(Math.floor(x), width - 1), Math.min(Math.floor(y), height - 1)];
    const at = row * wide + column;
    const above = sums[at]! + (x - column) * (sums[at + 1]! - sums[at]!);
    const below = sums[at + wide]! + (x - column) * (sums[at + wide + 1]! - sums[at + wide]!);
    return above + (y - row) * (below - above);
  };
  return (left: number, top: number, right: number, bottom: number): number => {
    const [l, t, r, b] = [
      Math.max(0, left),
      Math.max(0, top),
      Math.min(width, right),
      Math.min(height, bottom),
    ];
    return (sum(r, b) - sum(l, b) - sum(r, t) + sum(l, t)) / ((r - l) * (b - t));
  };
}

/** The recogniser looks for the orientation that a camera noted in the first bytes of any file. */
function wayUp(photo: Buffer): Buffer {
  const at = photo.subarray(0, 500).indexOf(Buffer.from([1, 18, 0, 3, 0, 0, 0, 1, 0]));
  return at < 0 ? Buffer.alloc(0) : photo.subarray(at, at + 10);
}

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

/** The print of a photo turned by so many quarters, clockwise; null for all but JPEG files, as cameras make them. */
export function printsOf(photo: Buffer): ((quarters: number) => Print) | null {
  const pixels = pixelsOf(photo);
  if (!pixels) return null;
  const light = lightIn(pixels);
  const least = Math.max(DARK, light(0, 0, pixels.width, pixels.height));
  const isScreen = hasLightLetters(pixels, light);
  const noted = wayUp(photo);
  return (quarters) => {
    // The pixels themselves are turned, sides swapped: within its old frame the photo would lose both ends.
    const [right, down] = turned(noted, quarters);
    const isOnSide = right.x === 0;
    const width = isOnSide ? pixels.height : pixels.width;
    const height = isOnSide ? pixels.width : pixels.height;
    const inScale = (scale: number, slant = LEVEL, turn = 0): Buffer => {
      const [columns, rows] = [Math.round(width * scale), Math.round(height * scale)];
      // Enlarged, each pixel is a mean of those around it: letters keep their curves.
      const half = Math.max(1, 1 / scale) / 2;
      const around = AROUND / scale;
      const print = Buffer.alloc(columns * rows);
      for (let row = 0; row < rows; row++)
        for (let column = 0; column < columns; column++) {
          const level = { x: (column + 0.5 - columns / 2) / scale, y: (row + 0.5 - rows / 2) / scale };
          const seen = slanted(level, slant, turn);
          const x = within(pixels.width, half, right.x * seen.x + down.x * seen.y);
          const y = within(pixels.height, half, right.y * seen.x + down.y * seen.y);
          const ink = light(x - half, y - half, x + half, y + half);
          const paper = light(x - half - around, y - half - around, x + half + around, y + half + around);
          const shade = Math.min(255, (255 * ink) / Math.max(paper, least));
          print[row * columns + column] = isScreen ? 255 - shade : shade;
        }
      return Buffer.concat([Buffer.from(`P5\n${columns} ${rows}\n255\n`), print]);
    };
    return { height, inScale };
  };
}

/** From the middle of a side to its beginning, keeping clear of the edges. */
const within = (side: number, half: number, at: number): number =>
  Math.min(Math.max(half, at + side / 2), side - half);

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

/** Where one gets in the file by going right, and by going down, in the photo as it is seen. */
type WayUp = readonly [right: { x: number; y: number }, down: { x: number; y: number }];

const turned = (way: WayUp, quarters: number): WayUp => {
  if (quarters === 0) return way;
  const [right, down] = way;
  return turned([{ x: -down.x, y: -down.y }, right], quarters - 1);
};

const UPRIGHT: WayUp = [
  { x: 1, y: 0 },
  { x: 0, y: 1 },
];

/** By how many quarters a photo is to be turned, by the number with which cameras note how they were held. */
const NOTED_QUARTERS: Readonly<Record<number, number>> = { 3: 2, 6: 1, 8: 3 };

/** Behind either stands that number, by the order in which a camera writes bytes. */
const NOTES = [Buffer.from([1, 18, 0, 3, 0, 0, 0, 1, 0]), Buffer.from([18, 1, 3, 0, 1, 0, 0, 0])];

function wayUp(photo: Buffer): WayUp {
  const head = photo.subarray(0, 500);
  const note = NOTES.find((bytes) => head.includes(bytes));
  const noted = note && head[head.indexOf(note) + note.length];
  return turned(UPRIGHT, NOTED_QUARTERS[noted ?? 1] ?? 0);
}

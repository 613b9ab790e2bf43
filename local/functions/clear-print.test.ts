import { encode } from 'jpeg-js';
import { printOf } from './clear-print';

/** Paper that gets darker to the right, with a dark stroke down every 100 pixels. */
function shadedPaper(width: number, height: number): Buffer {
  const data = Buffer.alloc(4 * width * height, 255);
  for (let at = 0; at < width * height; at++) {
    const x = at % width;
    const paper = 240 - (100 * x) / width;
    data.fill(x % 100 < 10 ? paper / 4 : paper, 4 * at, 4 * at + 3);
  }
  return encode({ width, height, data }, 95).data;
}

const ORIENTATION = [1, 18, 0, 3, 0, 0, 0, 1, 0, 6];

test('print is dark on white in any size and light, and stays the way up that the camera noted', () => {
  const photo = shadedPaper(800, 400);
  const noted = Buffer.concat([
    photo.subarray(0, 2),
    Buffer.from([0xff, 0xe1, 0, 2 + ORIENTATION.length, ...ORIENTATION]),
    photo.subarray(2),
  ]);
  const print = printOf(noted)?.inScale(0.5) ?? Buffer.alloc(0);
  expect(print.subarray(0, 100).includes(Buffer.from(ORIENTATION))).toBe(true);
  expect(print.subarray(0, 100).toString('latin1')).toContain('\n400 200\n255\n');
  const row = [...print.subarray(-400)];
  for (const stroke of [0, 50, 150, 250, 350]) {
    expect(row[stroke + 2]).toBeLessThan(90);
    expect(row[stroke + 25]).toBeGreaterThan(200);
  }
});

test('light letters of a dark screen become dark ones, and a photo taken in the dark stays as it is', () => {
  const rowOf = (ground: number, letters: number) => {
    const data = Buffer.alloc(4 * 800 * 100, ground);
    for (let x = 0; x < 800 * 100; x++) if (x % 100 < 10) data.fill(letters, 4 * x, 4 * x + 4);
    const photo = encode({ width: 800, height: 100, data }, 95).data;
    return [...(printOf(photo)?.inScale(1).subarray(-800) ?? [])];
  };
  const screen = rowOf(25, 240);
  expect(screen[104]).toBeLessThan(screen[150]! - 100);
  const dimPaper = rowOf(55, 15);
  expect(dimPaper[104]).toBeLessThan(dimPaper[150]! - 80);
});

test('what is no JPEG file is left to the recogniser', () => {
  expect(printOf(Buffer.from('<svg/>'))).toBeNull();
});

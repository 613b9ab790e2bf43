/*
 * Draws small JPEG photos, turns them into prints and checks the grey values at chosen pixels. The
 * cases cover uneven light, photos on their side, enlarging, and dark screens versus dark photos.
 * A print is a short text header followed by one byte for each pixel, so the tests read rows and
 * columns from the end of the buffer.
 */
import { encode } from 'jpeg-js';
import { printsOf } from './clear-print';

const printOf = (photo: Buffer, quarters = 0) => printsOf(photo)!(quarters);

/** Paper that gets darker to the right, with a dark stroke down every 100 pixels. */
function shadedPaper(width: number, height: number): Buffer {
  // Filling with 255 makes the picture opaque; the loop sets only the three colour bytes of each
  // pixel. Paper falls from 240 at the left towards 140, and a stroke has a quarter of the paper's
  // brightness.
  const data = Buffer.alloc(4 * width * height, 255);
  for (let at = 0; at < width * height; at++) {
    const x = at % width;
    const paper = 240 - (100 * x) / width;
    data.fill(x % 100 < 10 ? paper / 4 : paper, 4 * at, 4 * at + 3);
  }
  return encode({ width, height, data }, 95).data;
}

test('print is dark on white in any size and light', () => {
  const print = printOf(shadedPaper(800, 400)).inScale(0.5);
  expect(print.subarray(0, 100).toString('latin1')).toContain('\n400 200\n255\n');
  // The last 400 bytes are the bottom row. At half size strokes begin every 50 pixels and are 5
  // wide, so +2 hits the middle of a stroke and +25 the paper between two.
  const row = [...print.subarray(-400)];
  for (const stroke of [0, 50, 150, 250, 350]) {
    expect(row[stroke + 2]).toBeLessThan(90);
    expect(row[stroke + 25]).toBeGreaterThan(200);
  }
});

// A note ending in 6 means one quarter and 8 means three. One quarter clockwise brings the left
// edge, with its stroke, to the top; three bring it to the bottom. In the last case 1 noted and 2
// asked for add up to three.
test.each([
  ['as it is asked for', 1, [], 'starts'],
  ['as the camera noted it', 0, [1, 18, 0, 3, 0, 0, 0, 1, 0, 6], 'starts'],
  ['as another camera noted it', 0, [18, 1, 3, 0, 1, 0, 0, 0, 8, 0], 'ends'],
  ['by both', 2, [1, 18, 0, 3, 0, 0, 0, 1, 0, 6], 'ends'],
])('a photo on its side is turned whole, %s', (_, quarters, note, where) => {
  const photo = shadedPaper(200, 100);
  // The note goes in right behind the two bytes that start a JPEG file. The length of a segment
  // counts its own two bytes, hence 2 + note.length.
  const noted = Buffer.concat([
    photo.subarray(0, 2),
    Buffer.from([0xff, 0xe1, 0, 2 + note.length, ...note]),
    photo.subarray(2),
  ]);
  const print = printOf(noted, quarters).inScale(1);
  expect(print.subarray(0, 100).toString('latin1')).toContain('\n100 200\n255\n');
  const column = Array.from({ length: 200 }, (_, row) => print.subarray(-100 * 200)[100 * row + 50]!);
  const first = where === 'starts' ? column : column.reverse();
  expect(first[5]).toBeLessThan(90);
  expect(first[195]).toBeGreaterThan(200);
});

test('enlarged letters have no steps', () => {
  const row = [...printOf(shadedPaper(400, 200)).inScale(2)].slice(-800);
  // The stroke at 100 to 109 ends at 220 once doubled, and these four pixels span that edge. The
  // Set drops equal neighbours, so the comparison holds only if each pixel is brighter than the
  // one before.
  const edge = row.slice(218, 222);
  expect(edge).toEqual([...new Set(edge)].sort((a, b) => a - b));
});

test('light letters of a dark screen become dark ones, and photos taken in the dark or on a black table stay', () => {
  // Returns paper minus stroke, so a positive result means dark letters on a lighter ground.
  const inkAt = (left: number, shade: (x: number) => number) => {
    const data = Buffer.alloc(4 * 800 * 100);
    for (let at = 0; at < 800 * 100; at++) data.fill(shade(at % 800), 4 * at, 4 * at + 4);
    const photo = encode({ width: 800, height: 100, data }, 95).data;
    const row = printOf(photo).inScale(1).subarray(-800);
    return row[left + 50]! - row[left + 5]!;
  };
  const isStroke = (x: number) => x % 100 < 10;
  expect(inkAt(100, (x) => (isStroke(x) ? 240 : 25))).toBeGreaterThan(100);
  // Nothing here exceeds BRIGHT, so it is not taken for a screen. Paper is measured against at
  // least 100: 55 becomes about 140 and 15 about 38, a difference near 102.
  expect(inkAt(100, (x) => (isStroke(x) ? 15 : 55))).toBeGreaterThan(80);
  // The paper begins at 500 beside the black table. At 510 the mean within 40 pixels to either
  // side is about 124, above DARK, so its bright pixels don't count as light letters.
  expect(inkAt(600, (x) => (x < 500 ? 10 : isStroke(x) ? 40 : 230))).toBeGreaterThan(100);
});

test('what is no JPEG file is left to the recogniser', () => {
  expect(printsOf(Buffer.from('<svg/>'))).toBeNull();
});

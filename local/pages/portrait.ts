import { crc32, deflateSync } from 'node:zlib';

type Colour = [number, number, number];

const SIZE = 192;
const GROUNDS: Colour[] = [
  [255, 217, 138],
  [191, 227, 200],
  [201, 216, 245],
  [246, 201, 193],
  [220, 203, 240],
];
const SKINS: Colour[] = [
  [246, 208, 177],
  [224, 172, 136],
  [168, 112, 78],
  [110, 72, 50],
];
const HAIRS: Colour[] = [
  [44, 34, 30],
  [104, 62, 36],
  [196, 140, 64],
  [150, 60, 40],
];
const SHIRTS: Colour[] = [
  [242, 159, 5],
  [46, 94, 140],
  [60, 122, 92],
  [178, 72, 72],
];
const INK: Colour = [22, 23, 24];

/** Lays a shape over a colour; `inside` is the distance to the shape's edge, which is softened over a pixel. */
function lay(colour: Colour, inside: number, over: Colour): void {
  const cover = Math.min(1, Math.max(0, inside + 0.5));
  if (cover === 0) return;
  for (let part = 0; part < 3; part++) colour[part]! += (over[part]! - colour[part]!) * cover;
}

/** How far a point lies inside a circle. */
const disc = (x: number, y: number, radius: number) => radius - Math.hypot(x, y);

/** Drawing holds up everybody else who asks the backend something, so each face is drawn once. */
const drawn = new Map<number, Buffer>();
const FACES = GROUNDS.length * SKINS.length * HAIRS.length * SHIRTS.length * 2;

/** A drawn face as PNG, the same for the same seed: Google accounts come with a photo, so these do too. */
export function portrait(seed: number): Buffer {
  const face = seed % FACES;
  const known = drawn.get(face) ?? drawPortrait(face);
  drawn.set(face, known);
  return known;
}

function drawPortrait(seed: number): Buffer {
  const pick = (colours: Colour[], step: number) => colours[Math.floor(seed / step) % colours.length]!;
  const [ground, skin, hair, shirt] = [pick(GROUNDS, 1), pick(SKINS, 5), pick(HAIRS, 20), pick(SHIRTS, 80)];
  const longHair = Math.floor(seed / 320) % 2 === 1;
  const rows: Buffer[] = [];
  for (let y = 0; y < SIZE; y++) {
    const row = Buffer.alloc(1 + SIZE * 3);
    for (let x = 0; x < SIZE; x++) {
      const colour: Colour = [...ground];
      const head = disc(x - 96, y - 88, 46);
      lay(colour, longHair ? Math.min(disc(x - 96, y - 96, 58), 150 - y) : disc(x - 96, y - 78, 50), hair);
      lay(colour, disc(x - 96, y - 226, 76), shirt);
      lay(colour, Math.min(13 - Math.abs(x - 96), y - 110, 158 - y), skin);
      lay(colour, disc(x - 96, y - 92, 42), skin);
      lay(colour, Math.min(head, disc(x - 70, y - 40, 44)), hair);
      lay(colour, Math.min(head, disc(x - 122, y - 40, 42)), hair);
      lay(colour, Math.max(disc(x - 81, y - 96, 4), disc(x - 111, y - 96, 4)), INK);
      lay(colour, Math.min(2 - Math.abs(disc(x - 96, y - 102, 15)), y - 109), INK);
      row.set(colour.map(Math.round), 1 + x * 3);
    }
    rows.push(row);
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(SIZE, 0);
  header.writeUInt32BE(SIZE, 4);
  header.set([8, 2], 8);
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(Buffer.concat(rows))),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function chunk(type: string, content: Buffer): Buffer {
  const named = Buffer.concat([Buffer.from(type), content]);
  const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)];
  length.writeUInt32BE(content.length);
  check.writeUInt32BE(crc32(named));
  return Buffer.concat([length, named, check]);
}

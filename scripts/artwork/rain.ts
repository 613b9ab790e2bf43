// Rain on a window, palm leaves behind it.
import { at, blur, createRandom, linear, type Picture, type Random, radial, times } from './kit';

const WIDTH = 1074;
const HEIGHT = 570;

/**
 * The drawing names these ids inside plain strings, so nothing checks a rename: change the
 * matching url reference with it. Far leaves get a blur of 16 against 6 for the near ones, which
 * sets them at two depths.
 */
const DEFS = `
  ${blur('far', 16)}${blur('near', 6)}${blur('haze', 60)}${blur('wet', 0.7)}
  ${linear('garden', [
    [0, '#8ea79b'],
    [0.45, '#4d7364'],
    [1, '#16332a'],
  ])}
  ${radial('drop', [
    [0, '#f4fbf7', 0.95],
    [0.3, '#bcd3c7', 0.5],
    [0.72, '#2a4a3f', 0.42],
    [1, '#0b1d17', 0.75],
  ])}
  ${linear('trail', [
    [0, '#e8f4ee', 0],
    [1, '#e8f4ee', 0.28],
  ])}`;

/** A palm leaf: leaflets along a stalk that bends under their weight. */
function frond(random: Random, length: number, color: string): string {
  const leaflets = 26;
  return times(leaflets, (index) => {
    // Runs from 2/28 to 27/28, so the foot of the stalk stays bare.
    const part = (index + 2) / (leaflets + 2);
    const x = length * part;
    // Squaring makes the droop grow towards the tip: a leaf of 640 has sunk 51 halfway along and
    // about 190 at its last leaflet.
    const y = length * 0.32 * part * part;
    // The sine covers 0.18 to 0.93 of a half turn, so the reach stays positive: middling at the
    // foot, longest just before the middle, shortest at the tip.
    const reach = length * 0.42 * Math.sin(Math.PI * (0.12 + 0.84 * part)) * random.between(0.85, 1.1);
    const blade = `<path d="M0 0Q${reach * 0.5} ${-reach * 0.07} ${reach} 0Q${reach * 0.5} ${reach * 0.06} 0 0Z" fill="${color}"/>`;
    const bend = 22 * part;
    // Both sides use the same blade, so a pair has equal length. They stand 120 degrees apart, and
    // each wobbles by up to 4.
    return (
      at(x, y, blade, -52 + bend + random.between(-4, 4)) + at(x, y, blade, 68 + bend + random.between(-4, 4))
    );
  });
}

function leaves(random: Random): string {
  const far = ['#3f6a58', '#5c8a74', '#2d5546'];
  const near = ['#12352a', '#1b4a3a', '#0d2a21', '#2a6049'];
  // A frond grows to the right of its origin, so the near ones start outside the frame and are
  // turned inwards: 208 degrees points up and left from the lower right corner.
  return `
    <g filter="url(#far)">${times(9, () =>
      at(
        random.between(-60, WIDTH),
        random.between(-40, HEIGHT * 0.7),
        frond(random, random.between(300, 460), random.pick(far)),
        random.between(-50, 210),
      ),
    )}</g>
    <g filter="url(#near)">
      ${at(WIDTH + 30, HEIGHT + 10, frond(random, 640, near[0]!), 208)}
      ${at(WIDTH + 40, HEIGHT * 0.4, frond(random, 600, near[1]!), 172)}
      ${at(WIDTH * 0.62, HEIGHT + 40, frond(random, 560, near[3]!), 262)}
      ${at(-30, HEIGHT + 20, frond(random, 620, near[2]!), 312)}
      ${at(-40, HEIGHT * 0.5, frond(random, 480, near[1]!), 348)}
    </g>`;
}

/** Water on the glass: small beads everywhere, and larger drops that have run down. */
function rain(random: Random): string {
  const bead = (x: number, y: number, size: number) =>
    `<ellipse cx="${x}" cy="${y}" rx="${size * random.between(0.8, 1)}" ry="${size * random.between(0.95, 1.3)}" fill="url(#drop)"/>`;
  // The trail is painted before its bead, which covers the lower end. At size 10 it widens from 5
  // to 14 on the way down.
  return `
    <g filter="url(#wet)">
      ${times(620, () => bead(random.between(0, WIDTH), random.between(0, HEIGHT), random.between(0.8, 3.2)))}
      ${times(110, () => bead(random.between(0, WIDTH), random.between(0, HEIGHT), random.between(3.5, 7.5)))}
    </g>
    ${times(20, () => {
      const x = random.between(20, WIDTH - 20);
      const y = random.between(90, HEIGHT - 10);
      const size = random.between(6, 10);
      const run = random.between(70, 240);
      return `<path d="M${x - size * 0.25} ${y - run}Q${x + random.between(-7, 7)} ${y - run / 2} ${x - size * 0.7} ${y}L${x + size * 0.7} ${y}Q${x + random.between(-3, 9)} ${y - run / 2} ${x + size * 0.25} ${y - run}Z" fill="url(#trail)"/>${bead(x, y, size)}`;
    })}`;
}

function window(): string {
  // Created per call, so a second drawing starts over from the same seed. The leaves draw from it
  // first, so an extra draw there moves the rain too.
  const random = createRandom(31);
  // Paint order is depth: the pale sheet at 0.07 lies over the leaves but under the drops, as
  // glass would.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}">
    <defs>${DEFS}</defs>
    <rect width="${WIDTH}" height="${HEIGHT}" fill="url(#garden)"/>
    <ellipse cx="${WIDTH * 0.36}" cy="60" rx="320" ry="120" fill="#dfe9e2" opacity="0.6" filter="url(#haze)"/>
    ${leaves(random)}
    <rect width="${WIDTH}" height="${HEIGHT}" fill="#dfeee6" opacity="0.07"/>
    ${rain(random)}
  </svg>`;
}

export const RAIN: readonly Picture[] = [
  { file: 'cards/trip.webp', width: WIDTH, height: HEIGHT, draw: window },
];

// Sydney's harbour on a late summer afternoon, seen across a street's roofs. Shown as a low, wide band.
import { at, blob, blur, createRandom, linear, type Picture, type Random, times } from './kit';

const WIDTH = 1240;
const HEIGHT = 416;
/**
 * The shoreline, counted down from the top. Towers, bridge, sails and boats are placed from it and
 * move along with it, while the terraces keep fixed heights of their own.
 */
const WATER = 262;

const DEFS = `
  ${blur('soft', 16)}${blur('far', 1.4)}
  ${linear('sky', [
    [0, '#5fa9cf'],
    [0.5, '#a9d3df'],
    [1, '#fbe3b8'],
  ])}
  ${linear('water', [
    [0, '#7fb6bd'],
    [1, '#2c7184'],
  ])}
  ${linear('sail', [
    [0, '#fffdf6'],
    [1, '#e9d9bb'],
  ])}
  ${linear('tower', [
    [0, '#8ea9b8'],
    [1, '#bfcbc9'],
  ])}`;

/**
 * One cloud starts in each stretch of 190, shifted by up to 80, so chance cannot heap them all up
 * in one place.
 */
const clouds = (random: Random) =>
  times(7, (index) =>
    at(
      index * 190 + random.between(0, 80),
      random.between(40, 120),
      `<ellipse rx="${random.between(70, 130)}" ry="${random.between(8, 18)}" fill="#fff" opacity="0.55"/>`,
    ),
  );

function towers(random: Random): string {
  return times(17, (index) => {
    const x = 640 + index * 36;
    // A bell curve makes the skyline swell in the middle: index 8 gets 60 + 96 = 156 before the
    // random part, the two outermost about 67.
    const height = 60 + 96 * Math.exp(-(((index - 8) / 5) ** 2)) + random.between(-18, 22);
    const width = random.between(26, 36);
    const top = WATER - height;
    // A floor takes 11 units and part floors are dropped, so the windows end inside the tower: a
    // height of 156 gives 14 floors, the last window ending 153 below the top. A pane uses up one
    // random number whether it is lit or not.
    const floors = times(Math.floor(height / 11), (floor) =>
      times(3, (pane) =>
        random.between(0, 1) > 0.35
          ? `<rect x="${x + 4 + (pane * (width - 8)) / 3}" y="${top + 6 + floor * 11}" width="${width / 5}" height="4" fill="#f7efd8" opacity="0.7"/>`
          : '',
      ),
    );
    return `<rect x="${x}" y="${top}" width="${width}" height="${height}" fill="url(#tower)"/>${floors}`;
  });
}

/** The arch between its two pairs of pylons, with the deck that hangs from it. */
function bridge(): string {
  const left = 70;
  const right = 590;
  const middle = (left + right) / 2;
  // The rise belongs to the control point, and the crown gets halfway there: a rise of 250 puts
  // the point at 12 and the crown at 120, midway between it and the deck at 228.
  const arch = (rise: number) => `M${left} ${WATER - 34}Q${middle} ${WATER - rise} ${right} ${WATER - 34}`;
  // Follows the upper arch, so that the hangers begin on it. The control point lies midway between
  // the ends, which makes x grow evenly with t and lets t be read straight from x. At x 330, t is
  // 0.5 and y is 228 - 108 = 120. The 250 must match the rise of the upper arch below.
  const heightAt = (x: number) => {
    const t = (x - left) / (right - left);
    return WATER - 34 - 2 * t * (1 - t) * (250 - 34);
  };
  // The 25 hangers cut the span of 520 into 26 gaps of 20, from x 90 to 570. None stands at the
  // ends, where it would have no length.
  const hangers = times(25, (index) => {
    const x = left + ((index + 1) * (right - left)) / 26;
    return `<path d="M${x} ${heightAt(x)}V${WATER - 34}"/>`;
  });
  const pylon = (x: number) =>
    `<path d="M${x - 13} ${WATER + 6}L${x - 10} ${WATER - 92}H${x + 10}L${x + 13} ${WATER + 6}Z" fill="#d9c6a2"/><rect x="${x - 13}" y="${WATER - 96}" width="26" height="7" fill="#c4ad84"/>`;
  return `<g fill="none" stroke="#4d6470"><g stroke-width="2">${hangers}</g><path d="${arch(250)}" stroke-width="8"/><path d="${arch(214)}" stroke-width="4"/>
    <path d="M0 ${WATER - 34}H650" stroke-width="9"/></g>${[left, left + 34, right - 34, right].map(pylon).join('')}`;
}

/** White shells on a low podium by the water. */
const sails = () => {
  // A turned of -1 mirrors the shell, which then reaches to the left of x: size 0.62 at 850 covers
  // about 812 to 850.
  const sail = (x: number, size: number, turned = 1) =>
    `<path transform="translate(${x} ${WATER - 12}) scale(${size * turned} ${size})" d="M0 0C4 -40 26 -70 62 -84C60 -48 56 -22 62 0Z" fill="url(#sail)" stroke="#cdb98f" stroke-width="1"/>`;
  return `<path d="M640 ${WATER + 8}L652 ${WATER - 14}H872L884 ${WATER + 8}Z" fill="#c9a879"/>
    ${sail(664, 0.72)}${sail(700, 1)}${sail(742, 0.84)}${sail(850, 0.62, -1)}${sail(868, 0.44, -1)}`;
};

const boats = (random: Random) =>
  times(9, () =>
    at(
      random.between(60, WIDTH - 60),
      random.between(WATER + 16, WATER + 50),
      `<path d="M-13 0H13L8 6H-9Z" fill="#fff"/><path d="M0 -2V-26L12 -2Z" fill="#fff8ea"/>`,
    ),
  );

/** The street's terraces in front: iron lace, chimneys, and trees in flower between them. */
function terraces(random: Random): string {
  const walls = ['#e8d3ae', '#c96f4a', '#f0e4cd', '#7f9f93', '#e2b46a', '#b65f4b', '#dcd6c4'];
  // Twelve fronts stand wall to wall from -24 to 1272, so the row is cut by both edges of the
  // picture and shows no end.
  const houses = times(12, (index) => {
    const x = index * 108 - 24;
    const top = 330 + (index % 3) * 7;
    return `<path d="M${x - 3} ${top}L${x + 54} ${top - 28}L${x + 111} ${top}Z" fill="${index % 2 ? '#5d4a46' : '#8a4533'}"/>
      <rect x="${x + 80}" y="${top - 36}" width="13" height="24" fill="#9a5a41"/>
      <rect x="${x}" y="${top}" width="108" height="100" fill="${walls[index % walls.length]}"/>
      ${[16, 66].map((offset) => `<rect x="${x + offset}" y="${top + 14}" width="24" height="38" rx="12" fill="#2d4551"/><rect x="${x + offset}" y="${top + 32}" width="24" height="2" fill="#fff" opacity="0.8"/>`).join('')}
      <path d="M${x} ${top + 60}H${x + 108}" stroke="#fff" stroke-width="5" stroke-dasharray="3 3"/>`;
  });
  const trees = times(8, (index) =>
    at(
      index * 172 + random.between(-20, 40),
      random.between(368, 388),
      `<path d="${blob(random, random.between(34, 54), 0.2)}" fill="${index % 2 ? '#8d76c4' : '#4f7f52'}"/>
       <path d="${blob(random, random.between(18, 28), 0.24)}" transform="translate(-10 -12)" fill="${index % 2 ? '#b09be0' : '#74a067'}" opacity="0.8"/>`,
    ),
  );
  return houses + trees;
}

function harbour(): string {
  // A new generator from the same seed gives the same picture at each call. The helpers use it up
  // in the order they stand in the template, so one more random number in clouds would also change
  // towers, glints, boats and terraces. Bridge and sails take none.
  const random = createRandom(7);
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}" viewBox="0 0 ${WIDTH} ${HEIGHT}">
    <defs>${DEFS}</defs>
    <rect width="${WIDTH}" height="${HEIGHT}" fill="url(#sky)"/>
    <circle cx="1010" cy="120" r="90" fill="#fff3cf" opacity="0.7" filter="url(#soft)"/>
    <g filter="url(#soft)">${clouds(random)}</g>
    <g filter="url(#far)">${towers(random)}</g>
    <rect y="${WATER}" width="${WIDTH}" height="${HEIGHT - WATER}" fill="url(#water)"/>
    ${times(40, () => `<rect x="${random.between(0, WIDTH)}" y="${random.between(WATER + 8, 330)}" width="${random.between(20, 70)}" height="1.6" fill="#fff" opacity="0.35"/>`)}
    ${bridge()}${sails()}${boats(random)}${terraces(random)}
  </svg>`;
}

export const CITY: Picture[] = [
  { file: 'onboarding/sydney.jpg', width: WIDTH, height: HEIGHT, draw: harbour },
];
